#pragma once

#include "analytics/event_records.h"
#include "engine/core/event.h"
#include "metagame/model/items/metagame_item_info.h"
#include "ui/screens/mainhub/hub_context.h"

namespace ui {

class CharacterDeckViewController;
class EquipCardViewController;
class LineupViewController;
class RectTransform;
class TutorialOverlayViewController;
class UpgradeButtons;
class UpgradeCardViewController;
class ViewController;
struct TutorialOverlayConfig;

ENUM(UseWildcardsTutorialStep, int32_t, OpenEquipmentGrid, ClickCard, ClickWildcardTray, ReadCoachMessage,
     Complete)

// Once players can't hold more wildcards, leads them from the lineup to a card that needs some, and on to
// where wildcards are spent. Ends there, or when the player goes another way. Players who have completed the
// tutorial never see it again.
class UseWildcardsTutorial : public core::Object {
 public:
  struct Target {
    std::string ItemId;
    metagame::ItemRarity Rarity{};
    analytics::WildcardCapNudgeOrigin Origin{};
    std::string RunId;  // shared by the reports of one run
  };
  UseWildcardsTutorial(const HubRef& hub, Target target);
  ~UseWildcardsTutorial() override;

  bool HasEnded() const { return _hasEnded; }

  static bool HasToShowTutorial(const Services& services);
  void OnLineupPresented(LineupViewController& lineup);
  void AbandonOnLeftTab() { Abandon(analytics::WildcardCapTutorialAbandonReason::LeftTab); }

 private:
  using Step = UseWildcardsTutorialStep;

  void OpenEquipmentGridNextFrame();
  void OnCardScreenPresented(ViewController& screen);
  void OnEquipCardViewPresented(EquipCardViewController& grid);
  void OnCardInfoPresented(const std::shared_ptr<UpgradeCardViewController>& popup);
  void OnCardInfoClosed();
  void OnCardSubViewClosed();
  void LeadThrough(UpgradeButtons& buttons);
  void ShowConvertHint();
  void CompleteTutorial();
  void Abandon(analytics::WildcardCapTutorialAbandonReason reason);

  void Reach(Step step);
  void Highlight(RectTransform& target, TutorialOverlayConfig config);
  void End();
  analytics::WildcardCapNudge Report() const;

  const HubRef _hub;
  const Target _target;
  Step _tutorialStep = Step::OpenEquipmentGrid;
  std::set<Step> _stepsSeen;
  bool _hasReopened = false, _isOnChampionsPage = false, _hasEnded = false;
  core::Ref<LineupViewController> _lineup;
  core::Ref<UpgradeButtons> _buttons;
  std::shared_ptr<TutorialOverlayViewController> _overlay;
  std::vector<core::Connection> _following;
};

}  // namespace ui
