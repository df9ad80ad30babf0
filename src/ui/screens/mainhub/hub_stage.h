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

  // How the player leaves a screen: by the hub's tabs (Tabs), by the back key or a back button that replaces
  // the tabs (Back), or by that button only (Button).
  enum class ExitControl : uint8_t { Tabs, Back, Button };
  void ShowScreen(Pointer screen, ExitControl wayOut);  // null leaves the tab empty
  const Pointer& Screen() const { return _screen; }
  virtual void OnBack() = 0;  // called for the back button

  void Dismiss() override;

  const HubRef _hub;

 private:
  void GoBack() { OnBack(); }

  Pointer _screen;
};

// Creates a background for a screen of the hub, and returns the room between the tabs and the wallet. That
// room is never wider than a tablet.
RectTransform& CreateStageRoom(RectTransform& screen, float tabs = 200, float wallet = 196);

}  // namespace ui
