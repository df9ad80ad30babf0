/*
 * Shows a home screen tile for a running event and ties it to a controller. Create builds the tile
 * from a button and keeps one look per state, from which SetState picks. Present asks the derived
 * controller whether the event is visible, and only then for its state and remaining time. A click
 * travels from the button through the view's event to the derived controller's OnClick.
 */
#include "ui/screens/common/event_widget.h"

#include "engine/core/scene_object.h"
#include "engine/core/tween.h"
#include "ui/kit/animated_button.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/metagame_util.h"

namespace ui {

WidgetView& WidgetView::Create(theme::Parent parent, std::string name, const Customizations& customizations) {
  auto& button = theme::CreateButton<AnimatedButton>(parent, "", theme::Tone::Blue);
  theme::RectOf(button).SetSize(Size);
  button.GetObject().name = std::move(name);
  auto& view = button.GetObject().Add<WidgetView>();
  button.Clicked.Add<&WidgetView::Clicked>(&view);
  view._customizations = customizations;
  view._tile = button.GetObject().Get<Image>();
  view._eventImage = &theme::Pin(theme::CreateIcon(button, ""), {0.5f, 0.67f}, {}, {130, 130});
  // Stretches a text across the tile's width with margins of 10, `from` units above the bottom.
  // The time takes 12 to 56 and the label 56 to 102, so they meet without overlapping.
  const auto line = [](Text& text, float from, float height) {
    text.GetRect().SetAnchors({0, 0}, {1, 0});
    text.GetRect().SetOffsets({10, from}, {-10, from + height});
    return &text;
  };
  view._labelText = line(theme::CaptionOf(button), 56, 46);
  theme::Dress(*view._labelText, theme::Caption(theme::Tone::Blue, 36));
  view._dateCountdown = line(theme::CreateText(button, "", theme::Strong(core::Color::White, 36)), 12, 44);
  view._dateCountdown->GetObject().name = "Time";
  // Comes last, because it needs the looks, the tile, the image and the label set above.
  view.SetState(WidgetState::None);
  return view;
}

// A value outside the table, even a negative one, falls back to the first look. The new surface
// would replace the tile's corner radii, so they are saved and put back.
void WidgetView::SetState(WidgetState state) {
  const auto index = size_t(state);
  const StateCustomization& look = _customizations[index < _customizations.size() ? index : 0];
  const auto radii = _tile->surface.radii;
  _tile->surface = theme::ButtonSurface(*look.TagColor);
  _tile->surface.radii = radii;
  _eventImage->sprite = Sprites::Find(look.Icon);
  theme::Dress(*_labelText, theme::Caption(*look.TagColor, 36));
  Localizer::ApplyLocalization(_labelText.Get(), look.LabelLocalizationKey);
}

void WidgetView::SetTimer(int64_t timeToEnd) {
  _dateCountdown->SetText(MetagameUtil::PrettyStringFromSeconds(timeToEnd));
}

void WidgetView::TransitionExit(std::function<void()> onComplete) {
  core::Transform& tile = GetTransform();
  core::TweenLocalScale(tile, {}, 0.25f)
      .OnEnd([&tile, scale = tile.LocalScale(), onComplete = std::move(onComplete)] {
        // Hidden before its scale is restored, so the tile doesn't flash up at full size.
        tile.GetObject().SetActive(false);
        tile.SetLocalScale(scale);  // for the next event
        if (onComplete) onComplete();
      });
}

WidgetViewController::WidgetViewController(WidgetView& view, core::Transform& parent)
    : ViewControllerImplementation(view, parent) {
  // Binds the plain method Click, which calls the virtual OnClick only when a click comes, long
  // after the derived controller has been constructed.
  view.Clicked.Add<&WidgetViewController::Click>(this);
}

void WidgetViewController::Present() {
  TView().GetObject().SetActive(IsEventVisible());
  if (!IsEventVisible()) return;
  TView().SetState(GetEventState());
  TView().SetTimer(SecondsToEnd());
}

}  // namespace ui
