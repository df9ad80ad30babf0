#pragma once

#include "metagame/model/rewards/reward_base.h"
#include "ui/cards/consumable_card_view.h"
#include "ui/cards/item_card_view.h"
#include "ui/kit/popup/popup.h"
#include "ui/screens/mainhub/hub_context.h"

namespace assets {
struct Look;
}
namespace metagame {
struct WelcomeBackCharacterData;
}

namespace ui {

class CharacterPicture;

// Greets players who return after a long time with a present: a champion, or wildcards for one, and some
// more.
class ReengagementWelcomeBackCharacterPopupView : public PopupView {
 public:
  static ReengagementWelcomeBackCharacterPopupView& Create();

  core::Event<> ClaimClicked;

  void SetupChampion(ItemCardKind kind, ItemCardInfo card);
  void DressChampion(const assets::Look& look);
  void SetupWildcard(ConsumableCardInfo card);
  void SetupReward(const WidgetFactory& cards,
                   const metagame::RewardBase& reward);  // adds one reward to the row

 private:
  core::Ref<Image> _stage;
  core::Ref<CharacterPicture> _champion;
  core::Ref<RectTransform> _rewards;
};

// Can't be closed without claiming the present, which leads into a match.
class ReengagementWelcomeBackCharacterPopupViewController final
    : public PopupViewController<ReengagementWelcomeBackCharacterPopupView> {
 public:
  explicit ReengagementWelcomeBackCharacterPopupViewController(const HubRef& hub);

  void Destroy() override;

 protected:
  void Present() override;
  void Back() override {}

 private:
  void ShowPresent();
  core::Task<> DressChampion();
  void Report(bool isShown) const;
  void OnClaim() { Claim().Forget(); }
  core::Task<> Claim();
  core::Task<> Celebrate();
  core::Task<> ShowUpgrade();
  core::Task<> EquipChampion();
  std::string GetChampionToPlayWith() const;

  const HubRef _hub;
  const std::shared_ptr<const metagame::WelcomeBackCharacterData> _present;
  metagame::RewardList _rewards;  // the present, except an upgrade of a champion
  bool _isClaiming = false;
};

std::shared_ptr<ReengagementWelcomeBackCharacterPopupViewController>
CreateReengagementWelcomeBackCharacterPopupViewController(const HubRef& hub);

}  // namespace ui
