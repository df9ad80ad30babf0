#pragma once

#include "ui/screens/season/battle_pass.h"

namespace ui {

// The page with the player's quests.
class QuestsTabItemView : public RegularView {
 public:
  static QuestsTabItemView& Create();
};

class QuestsTabItemViewController final : public BattlePassTab<QuestsTabItemView> {
 public:
  QuestsTabItemViewController(const Services& services, std::shared_ptr<IWalletViewController> wallet);

  LocalizedString GetName() const override;
  void UpdateCount() override;

 private:
  const Services _services;
  const std::shared_ptr<IWalletViewController> _wallet;
};

std::shared_ptr<QuestsTabItemViewController> CreateQuestsTab(const Services& services,
                                                             std::shared_ptr<IWalletViewController> wallet);

}  // namespace ui
