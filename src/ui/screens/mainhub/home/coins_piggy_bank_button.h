#pragma once

#include "ui/screens/mainhub/home/home_part.h"

namespace metagame {
class CoinsPiggyBankCache;
}

namespace ui {

class HomeTile;

// Opens the coins piggy bank, which gathers coins in matches and sells them to the player. Where operators
// switch it on, this button replaces the champion badge's.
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
