/*
 * Builds the frame that screens share and rearranges it on request. Build runs first, from Create,
 * and sets the references that the other methods rely on: the content and the header's buttons
 * both lie within the safe area, while the background lies outside it. FillWindow, SetTitle and
 * SetupAsPopup each set the content's top edge anew, so the last of them to do so decides where it
 * begins.
 */
#include "ui/kit/screen_view.h"

#include "engine/ui/layout.h"
#include "foundation/client/safe_area.h"
#include "ui/kit/animated_button.h"
#include "ui/kit/localization/localizer.h"
#include "ui/theme/widgets.h"

namespace ui {

static constexpr float kTop = 80;  // from the top edge to the header's buttons

ScreenView::~ScreenView() = default;

void ScreenView::Build(const Surface& ground) {
  _ground = &theme::CreateBackground(*this, ground);
  RectTransform& free = RectTransform::Create("Free", &GetTransform());
  free.Fill();
  auto& safe = free.GetObject().Add<foundation::SafeArea>();
  for (foundation::SafeAreaSide* side : {&safe.top, &safe.bottom, &safe.left, &safe.right})
    side->enabled = true;
  safe.Fit();  // screens measure their room while they are being built
  _content = &RectTransform::Create("Content", &theme::CreatePageRoom(free));
  _content->Fill(0, 0, 0, HeaderHeight);

  _buttons = &RectTransform::Create("HeaderButtons", &free);
  _buttons->SetAnchors({0, 1}, {0, 1});
  _buttons->SetPivot({0, 1});
  _buttons->SetOffset({theme::Margin, -kTop});
  _buttons->GetObject().Add<Row>(StackStyle{.spacing = 20});
  _buttons->FitContent(true, true);
  _backButton = &AddHeaderButton("Back", "back", BackClicked);
  _backButton->SoundType = ButtonSoundType::Back;
  theme::RectOf(*_backButton).SetSize({theme::BackWidth, theme::LeastTouch});
}

void ScreenView::FillWindow() {
  // The room is destroyed at the end, so the content has to leave it first.
  core::Transform& room = *_content->Parent();
  _content->SetParent(_buttons->Parent(), false);
  // Takes the place that the room had, before the header's buttons.
  _content->SetAsFirst();
  _content->Fill(0, 0, 0, HeaderHeight);
  room.GetObject().Destroy();
}

Text& ScreenView::SetTitle(const LocalizedString& title) {
  // Only the first call creates the title and lowers the content. Later calls just change the
  // text, so a popup's layout survives them.
  if (!_title) {
    constexpr float height = 120;
    _title = &theme::CreateText(*_buttons->Parent(), "", theme::Title().At(Align::Left).Capitals());
    _title->GetRect().SetAnchors({0, 1}, {1, 1});
    // With a header of 200, the title lies between 190 and 310 below the top edge, and the content
    // begins at 320.
    _title->GetRect().SetOffsets({theme::Margin, -HeaderHeight - height + 10},
                                 {-theme::Margin, -HeaderHeight + 10});
    _content->Fill(0, 0, 0, HeaderHeight + height);
  }
  Localizer::ApplyLocalization(_title.Get(), title);
  return *_title;
}

void ScreenView::SetupAsPopup(std::string_view titleKey) {
  _buttons->SetAnchors({1, 1}, {1, 1});
  _buttons->SetPivot({1, 1});
  _buttons->SetOffset({-theme::Margin, -kTop});
  theme::Dress(*_backButton, theme::ButtonStyle::Red);
  theme::RectOf(*_backButton).SetSize({theme::LeastTouch, theme::LeastTouch});
  theme::IconOf(*_backButton).sprite = Sprites::Find("cross");

  // SetTitle places a new title below the header and lowers the content. The offsets here then
  // lift the title to between 70 and 190 below the top edge, and the Fill gives the content its
  // room back.
  SetTitle(Localizer::Localize(titleKey))
      .GetRect()
      .SetOffsets({theme::Margin, -kTop - 110}, {-theme::Margin - 120, -kTop + 10});
  _content->Fill(0, 0, 0, HeaderHeight);
}

AnimatedButton& ScreenView::AddHeaderButton(std::string name, std::string_view icon, core::Event<>& clicked) {
  auto& button = theme::CreateIconButton<AnimatedButton>(*_buttons, icon);
  button.GetObject().name = std::move(name);
  // The event is held by reference, so it must live as long as this view's subscription.
  Own(button.Clicked.Add([&clicked] { clicked(); }));
  return button;
}

}  // namespace ui
