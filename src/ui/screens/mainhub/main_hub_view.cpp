#include "ui/screens/mainhub/main_hub_view.h"

#include "engine/core/time.h"
#include "engine/ui/canvas.h"
#include "engine/ui/enclosures.h"
#include "engine/ui/layout.h"
#include "foundation/client/safe_area.h"
#include "ui/kit/localization/localized_text.h"
#include "ui/theme/widgets.h"

namespace ui {

using core::Color;
using core::Lerp;

namespace {

constexpr float kBarHeight = 196, kSelectedHeight = 220;
constexpr float kSelectedShare = 1.75f;  // the selected tab's width, relative to the others
constexpr float kSelecting = 0.4f, kWidening = 0.3f;
constexpr Color kSelected{178.f / 255, 1, 0, 1}, kUnselected{1, 1, 1, 0.6f}, kHighlighted{1, 1, 1, 0.95f};
constexpr float kSelectedIcon = 57, kUnselectedIcon = 15, kIconSize = 116;  // above the bar's middle

}  // namespace

MainHubTabBarItemView& MainHubTabBarItemView::Create(core::Transform& bar, std::string_view icon,
                                                     std::string nameKey) {
  RectTransform& rect = RectTransform::Create(nameKey, &bar);
  rect.SetHints({.preferred = {0, kBarHeight}});
  rect.GetObject().Add<TouchArea>();
  auto& item = rect.GetObject().Add<MainHubTabBarItemView>();

  const auto quiet = [](Image& image) -> Image& {
    image.takesTouches = false;
    return image;
  };
  if (rect.SiblingIndex() > 0)
    theme::Pin(quiet(theme::CreatePanel(rect, {}, Surface(Color::White.WithAlpha(0.12f), 1))), {0, 0.5f}, {},
               {3, 136});
  Image& highlight = quiet(theme::CreatePanel(rect, {}, Surface(theme::Tone::Orange.Fill()).Gloss(0.25f)));
  highlight.GetRect().Fill();
  item._notificationBackground = &highlight;
  Image& selected = quiet(theme::CreatePanel(rect, {}, theme::TabBarChosen));
  selected.GetRect().Fill(0, 0, 0, kBarHeight - kSelectedHeight);
  item._selectedCanvasGroup = &selected.GetObject().Add<Group>();
  item._imageIcon = &theme::CreateIcon(rect, icon, kIconSize);
  item.TargetTransformOverride = &item._imageIcon->GetTransform();
  item.OverrideOriginalScale(core::Vector3::One);  // the scale after a press, even one during a jump
  item.SoundType = ButtonSoundType::None;          // the hub plays its own sound
  item._labelName = &theme::CreateText(rect, "", theme::Title(46));
  item._labelName->GetRect().Fill(16, 20, 16, 110);
  LocalizedText::Of(*item._labelName).Show(std::move(nameKey), TextProcessingMode::AllUpperCase);

  item._imageBadge = &theme::CreateBadge(rect, "");
  item._imageBadge->GetObject().name = "Badge";
  theme::Place(*item._imageBadge, {50, 58}, {60, 60});
  item._textBadge = &theme::CaptionOf(*item._imageBadge);
  item._imageMsg = &quiet(theme::CreatePanel(rect, {}, theme::Tooltip));
  item._imageMsg->GetObject().name = "Message";
  theme::Pin(*item._imageMsg, {0.5f, 1}, {0, 10}, {186, 68});  // lower than the notices above the tab bar
  item._textMsg = &theme::CreateText(*item._imageMsg, "", theme::Strong(theme::Ink, 30));
  item._textMsg->GetRect().Fill(12, 4, 12, 4);
  item.ShowState();
  return item;
}

void MainHubTabBarItemView::OnEnable() { _appearedIn = core::Time::FrameCount(); }

// True until players have seen the tab. Whatever changes before that takes its place without an animation.
bool MainHubTabBarItemView::IsUnseen() const {
  return !IsRunning() || _appearedIn == core::Time::FrameCount();
}

void MainHubTabBarItemView::SetWidth(float width) {
  _width = width;
  RectTransform::Of(&GetTransform())->SetHints({.preferred = {width, kBarHeight}});
}

void MainHubTabBarItemView::AnimateWidth(float width) {
  if (std::abs(width - _targetWidth) < 0.01f) return;
  _targetWidth = width;
  if (_widening) _widening->Kill();
  _widening = &core::Tween::Run(*this, kWidening, [this, from = _width, width](float progress) {
    SetWidth(core::LerpUnclamped(from, width, progress));
  });
  if (IsUnseen()) _widening->Complete();
}

void MainHubTabBarItemView::Select(float width) {
  _isSelected = true;
  AnimateWidth(width);
  ShowState();
}
void MainHubTabBarItemView::Deselect(float width) {
  _isSelected = false;
  AnimateWidth(width);
  ShowState();
}

void MainHubTabBarItemView::ShowState() {
  _selectedCanvasGroup->alpha = _isSelected ? 1 : 0;
  if (_selecting) _selecting->Kill();
  _selecting =
      &core::TweenTo(*this, _selection, _isSelected ? 1 : 0, kSelecting).OnStep([this] { PlaceIcon(); });
  if (IsUnseen()) _selecting->Complete();
  ShowNotification();
}

void MainHubTabBarItemView::PlaceIcon() {
  _labelName->color.a = _selection;
  _imageIcon->GetRect().SetOffset({0, Lerp(kUnselectedIcon, kSelectedIcon, _selection) + _jump});
}

void MainHubTabBarItemView::Jump() {
  struct Bounce {
    float height, up, down, squash, squashing;
  };
  static constexpr Bounce bounces[] = {
      {22, 0.3f, 0.25f, 0.85f, 0.12f}, {15, 0.25f, 0.2f, 0.9f, 0.1f}, {8, 0.2f, 0.15f, 0.95f, 0.08f}};
  if (_jumping) _jumping->Kill();
  core::Transform& icon = _imageIcon->GetTransform();
  icon.SetLocalScale(core::Vector3::One);
  _jump = 0;
  core::Sequence& jump = core::Sequence::Create(*this);
  const auto move = [&](float height, float seconds, core::Ease ease) {
    jump.Append(core::TweenTo(*this, _jump, height, seconds).Eased(ease).OnStep([this] { PlaceIcon(); }));
  };
  for (const Bounce& bounce : bounces) {
    move(bounce.height, bounce.up, core::Ease::OutQuad);
    move(0, bounce.down, core::Ease::InQuad);
    jump.Append(TweenLocalScale(icon, {1, bounce.squash, 1}, bounce.squashing).Eased(core::Ease::InQuad));
    jump.Append(TweenLocalScale(icon, core::Vector3::One, bounce.squashing).Eased(core::Ease::OutQuad));
  }
  _jumping = &jump;
}

// The selected tab needs no notification.
void MainHubTabBarItemView::ShowNotification() {
  const bool notifies = _notificationType != NotificationType::None && !_isSelected;
  const bool tells = notifies && _notificationType == NotificationType::Message;
  Image& ground = *_notificationBackground;
  if (notifies && !ground.GetObject().IsActiveSelf()) {
    core::Tween::KillAll(ground);
    ground.color.a = 0;
    core::TweenTo(ground, ground.color.a, 1, 0.3f);
  }
  ground.GetObject().SetActive(notifies);
  core::Transform& message = _imageMsg->GetTransform();
  if (tells && !message.GetObject().IsActiveSelf()) {
    core::Tween::KillAll(message);
    message.SetLocalScale(core::Vector3::Zero);
    core::TweenLocalScale(message, core::Vector3::One, 0.35f).Eased(core::Ease::OutBack);
  }
  message.GetObject().SetActive(tells);
  _imageBadge->GetObject().SetActive(_shouldShowBadge && _notificationType == NotificationType::None);
  _imageIcon->color = _isSelected ? kSelected : notifies ? kHighlighted : kUnselected;
}

void MainHubTabBarItemView::ActivateBadge(std::string_view text, BadgeColor color) {
  _shouldShowBadge = true;
  _textBadge->SetText(text);
  _imageBadge->surface.fill = (color == BadgeColor::Red ? theme::Tone::Red : theme::Tone::Green).Fill();
  ShowNotification();
}
void MainHubTabBarItemView::DeactivateBadge() {
  _shouldShowBadge = false;
  ShowNotification();
}
void MainHubTabBarItemView::ActivateMessage(const LocalizedString& text) {
  _notificationType = NotificationType::Message;
  Localizer::ApplyLocalization(_textMsg.Get(), text);
  ShowNotification();
}
void MainHubTabBarItemView::ActivateHighlight() {
  _notificationType = NotificationType::Highlight;
  ShowNotification();
}
void MainHubTabBarItemView::DeactivateMessage() {
  _notificationType = NotificationType::None;
  ShowNotification();
}

MainHubTabBarView& MainHubTabBarView::Create(core::Transform& parent) {
  RectTransform& bar = RectTransform::Create("TabBar", &parent);
  bar.SetAnchors({0, 0}, {1, 0});
  bar.SetOffsets({0, 0}, {0, kBarHeight});
  auto& view = bar.GetObject().Add<MainHubTabBarView>();
  // The panel reaches down to the screen's edge, past the safe area.
  constexpr float below = 300, line = 6;
  theme::CreatePanel(bar, {}, theme::TabBar).GetRect().Fill(0, -below, 0, 0);
  Image& edge = theme::CreatePanel(bar, {}, Surface(theme::Rgb(0x4C86F0, 0.8f)));
  edge.GetRect().SetAnchors({0, 1}, {1, 1});
  edge.GetRect().SetOffsets({0, -line}, {0, 0});
  RectTransform& root = RectTransform::Create("root", &bar);
  root.Fill();
  root.GetObject().Add<Row>(StackStyle{.stretch = true});
  view._rootPanel = &root;
  root.Resized.Add<&MainHubTabBarView::UpdateTabSizes>(&view);
  return view;
}

MainHubTabBarItemView& MainHubTabBarView::AddTab(std::string_view icon, std::string nameKey) {
  auto& item = MainHubTabBarItemView::Create(*_rootPanel, icon, std::move(nameKey));
  _tabViews.emplace_back(&item);
  return item;
}

float MainHubTabBarView::GetTabSize() const {
  return RectTransform::Of(_rootPanel.Get())->Size().x / (float(_tabViews.size()) + kSelectedShare - 1);
}
void MainHubTabBarView::UpdateTabSizes() {
  const float size = GetTabSize();
  for (const auto& tab : _tabViews) tab->AnimateWidth(tab->IsSelected() ? kSelectedShare * size : size);
}
void MainHubTabBarView::SelectTab(int32_t index) {
  GetItemViewAtIndex(index).Select(kSelectedShare * GetTabSize());
  UpdateTabSizes();
}
void MainHubTabBarView::DeselectTab(int32_t index) { GetItemViewAtIndex(index).Deselect(GetTabSize()); }

MainHubView& MainHubView::Create() {
  auto& canvas = ui::Canvas::Create("MainHubView");
  auto& view = canvas.GetObject().Add<MainHubView>();
  RectTransform& tabs = RectTransform::Create("Tabs", &canvas.GetTransform());
  tabs.Fill();
  view._tabs = &tabs.GetObject();
  RectTransform& free = RectTransform::Create("free", &canvas.GetTransform());
  free.Fill();
  free.GetObject().Add<foundation::SafeArea>().bottom.enabled = true;
  view._mainTabBar = &MainHubTabBarView::Create(free);
  view._notice = &RectTransform::Create("Notice", &free);
  view._notice->SetAnchors({0.5f, 0}, {0.5f, 0});
  view._notice->SetOffset({0, kBarHeight + 100});  // leaves room for the tabs' own messages
  view._notice->SetSize({});
  return view;
}

void MainHubView::SelectTab(int32_t index) {
  _mainTabBar->SelectTab(index);
  TabIndexChanged(index);
}
void MainHubView::DisplayMainHubTabBar(bool visible) {
  _hasTabBar = visible;
  _mainTabBar->GetObject().SetActive(_hasTabBar && !_isTabBarCovered);
}
void MainHubView::CoverTabBar(bool covered) {
  _isTabBarCovered = covered;
  DisplayMainHubTabBar(_hasTabBar);
}

void MainHubView::Update() {
  if (_updateRateLimiter.ShouldUpdate()) Updated();
}

}  // namespace ui
