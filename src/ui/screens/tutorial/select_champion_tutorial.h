#pragma once

#include "engine/core/event.h"
#include "ui/screens/mainhub/hub_context.h"

namespace metagame {
class PlayerTutorialCache;
}

namespace ui {

class HubStage;
class LineupViewController;
class RectTransform;
class TutorialOverlayViewController;
class ViewController;
enum class MainHubTab : int32_t;
struct TutorialOverlayConfig;

// Once players have a second champion, leads them from home to the champions, into a lineup, and back home to
// play with the selected champion. Players who go another way are led back from where they are. Those who
// select another champion before the guide begins don't need it.
class SelectChampionTutorial : public core::Object {
 public:
  SelectChampionTutorial(const HubRef& hub, HubStage& champions);
  ~SelectChampionTutorial() override;

  bool IsRunning() const { return _overlay != nullptr; }

 private:
  bool HasToShowTutorial() const;
  void Finish();
  void OnInventoryChanged();
  void OnPopupsFinished();
  void PresentTutorial();
  void OnMainHubTabChange(MainHubTab tab);
  void OnScreenShown(ViewController& screen);
  void OnCardScreenPresented(ViewController& screen);
  void GuideThroughLineup();
  void PointAtChampionsTab();
  void PointAtPlayButton();
  void Highlight(RectTransform& target, TutorialOverlayConfig config);
  void End();

  const HubRef _hub;
  const std::shared_ptr<metagame::PlayerTutorialCache> _tutorials;
  HubStage& _champions;  // the stage that owns this guide
  core::Ref<LineupViewController> _lineup;
  std::string _championBefore;  // the active one when this hub opened, or when the guide began
  const core::Connection _inventoryChanged;
  std::shared_ptr<TutorialOverlayViewController> _overlay;
};

}  // namespace ui
