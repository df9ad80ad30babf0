#pragma once

#include "engine/core/task.h"
#include "ui/screens/mainhub/home/home_part.h"

namespace ui {

class HomeTile;

// The coins that matches gather, where operators sell them. It has the place of the champion badge.
class CoinsPiggyBankButton final : public HomePart {
 public:
  CoinsPiggyBankButton(const HubRef& hub, MainMenuView& home);
  void Present() override;

 private:
  core::Task<> SetupCoinsPiggyBank();
  void Open();

  const core::Ref<HomeTile> _tile;
};

}  // namespace ui
