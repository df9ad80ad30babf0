#include "ui/screens/mainhub/hub_stage.h"

#include "foundation/client/safe_area.h"
#include "ui/screens/mainhub/main_hub.h"
#include "ui/theme/widgets.h"

namespace ui {

HubStageView& HubStageView::Create(std::string name) {
  RectTransform& whole = RectTransform::Create(std::move(name), nullptr);
  whole.Fill();
  auto& view = whole.GetObject().Add<HubStageView>();
  RectTransform& top = RectTransform::Create("Top", &whole);
  top.Fill();
  top.GetObject().Add<foundation::SafeArea>().top.enabled = true;
  view._backButton = &theme::CreateIconButton<AnimatedButton>(top, "back");
  view._backButton->GetObject().name = "Back";
  view._backButton->SoundType = ButtonSoundType::Back;
  theme::Pin(*view._backButton, {0, 1}, {102, -128}, {theme::BackWidth, theme::LeastTouch});
  view._backButton->Clicked.Add<&HubStageView::BackClicked>(&view);
  return view;
}

void HubStageView::ShowBackButton(bool shown) {
  _backButton->GetObject().SetActive(shown);
  _backButton->GetTransform().Parent()->SetAsLast();  // above the latest screen
}

RectTransform& CreateStageRoom(RectTransform& screen, float tabs, float wallet) {
  theme::CreateBackground(screen);
  RectTransform& free = RectTransform::Create("Free", &screen);
  free.Fill();
  auto& safe = free.GetObject().Add<foundation::SafeArea>();
  safe.top.enabled = safe.bottom.enabled = true;
  RectTransform& room = RectTransform::Create("Room", &theme::CreatePageRoom(free));
  room.Fill(0, tabs, 0, wallet);
  return room;
}

HubStage::HubStage(const HubRef& hub, std::string name)
    : TabBarItemViewController(HubStageView::Create(std::move(name))), _hub(hub) {
  TView().BackClicked.Add<&HubStage::GoBack>(this);
}

void HubStage::ShowScreen(Pointer screen, ExitControl wayOut) {
  if (const Pointer before = std::exchange(_screen, nullptr)) DettachViewController(*before);
  if (!screen) return;
  _screen = screen;
  AttachViewController(std::move(screen), RelativeViewPlacement::Above);
  const bool hasButton = wayOut != ExitControl::Tabs;
  TView().ShowBackButton(hasButton);
  _hub->Hub->TView().DisplayMainHubTabBar(!hasButton);
  _hub->Hub->SetBackKeyOverride(!hasButton ? std::function<void()>()
                                           : [self = core::Ref<HubStage>(this), wayOut] {
                                               if (self && wayOut == ExitControl::Back) self->GoBack();
                                             });
  ScreenShown(*_screen);
}

void HubStage::Dismiss() {
  ShowScreen(nullptr, ExitControl::Tabs);
  if (!_hub->Hub->View()) return;  // the game restarts
  _hub->Hub->TView().DisplayMainHubTabBar(true);
  _hub->Hub->SetBackKeyOverride(nullptr);
}

}  // namespace ui
