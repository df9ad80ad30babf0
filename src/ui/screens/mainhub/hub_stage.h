#pragma once

#include "ui/kit/tab_bar.h"
#include "ui/screens/mainhub/hub_context.h"

namespace ui {

class HubStageView : public RegularView {
 public:
  static HubStageView& Create(std::string name);

  core::Event<> BackClicked;

  void ShowBackButton(bool shown);
  AnimatedButton& BackButton() const { return *_backButton; }

 private:
  core::Ref<AnimatedButton> _backButton;
};

// A tab of the hub that shows one screen at a time.
class HubStage : public TabBarItemViewController<HubStageView> {
 public:
  core::Event<ViewController&> ScreenShown;

 protected:
  HubStage(const HubRef& hub, std::string name);

  // What leads out of a screen: the hub's tabs, or a back button in their place. The back key does what that does, or
  // nothing.
  enum class WayOut : uint8_t { Tabs, Back, Button };
  void ShowScreen(Pointer screen, WayOut wayOut);  // null: none
  const Pointer& Screen() const { return _screen; }
  virtual void OnBack() = 0;  // its button

  void Dismiss() override;

  const HubRef _hub;

 private:
  void GoBack() { OnBack(); }

  Pointer _screen;
};

// Within a screen of the hub: a ground all over, and the room that its tabs and the wallet leave.
RectTransform& CreateStageRoom(RectTransform& screen, float tabs = 200, float wallet = 196);

}  // namespace ui
