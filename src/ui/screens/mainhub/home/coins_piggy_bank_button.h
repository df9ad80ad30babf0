#pragma once

#include "engine/core/task.h"
#include "ui/screens/mainhub/home/home_part.h"

namespace ui {

class AnimatedButton;
class Text;

// The coins that matches gather, where operators sell them. It has the place of the champion badge.
class CoinsPiggyBankButton final : public HomePart {
 public:
  CoinsPiggyBankButton(const HubRef& hub, MainMenuView& home);
  void Present() override;

 private:
  core::Task<> SetupCoinsPiggyBank();
  void Open();

  core::Ref<AnimatedButton> _button;
  core::Ref<Text> _textCoins;
};

}  // namespace ui
