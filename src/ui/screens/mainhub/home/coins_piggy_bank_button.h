#pragma once

#include "ui/screens/mainhub/home/home_part.h"

namespace metagame {
class CoinsPiggyBankCache;
}

namespace ui {

class HomeTile;

// The coins that matches gather, where operators sell them. It has the place of the champion badge.
class CoinsPiggyBankButton final : public HomePart {
 public:
  CoinsPiggyBankButton(const HubRef& hub, MainMenuView& home);
  void Present() override;

 private:
  void SetupCoinsPiggyBank(const metagame::CoinsPiggyBankCache& bank);
  void Open();

  const core::Ref<HomeTile> _tile;
};

}  // namespace ui
