#include "ui/screens/season/quests_tab.h"

#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/progress/metagame_quests_cache.h"
#include "ui/kit/localization/localizer.h"

namespace ui {

QuestsTabItemView& QuestsTabItemView::Create() {
  RectTransform& rect = RectTransform::Create("QuestsTabItemView", nullptr);
  rect.Fill();
  return rect.GetObject().Add<QuestsTabItemView>();
}

QuestsTabItemViewController::QuestsTabItemViewController(const Services& services,
                                                         std::shared_ptr<IWalletViewController> wallet)
    : BattlePassTab(QuestsTabItemView::Create()), _services(services), _wallet(std::move(wallet)) {}

LocalizedString QuestsTabItemViewController::GetName() const { return Localizer::Localize("quests_label"); }

void QuestsTabItemViewController::UpdateCount() {
  Tab->SetupNotification(_services->Caches->QuestsCache->CountQuestsToClaim());
}

std::shared_ptr<QuestsTabItemViewController> CreateQuestsTab(const Services& services,
                                                             std::shared_ptr<IWalletViewController> wallet) {
  return core::Make<QuestsTabItemViewController>(services, std::move(wallet));
}

}  // namespace ui
