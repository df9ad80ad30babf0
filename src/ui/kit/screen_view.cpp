#include "ui/kit/screen_view.h"

#include "engine/ui/layout.h"
#include "foundation/client/safe_area.h"
#include "ui/kit/animated_button.h"
#include "ui/kit/localization/localized_string_extensions.h"
#include "ui/kit/localization/localizer.h"
#include "ui/theme/widgets.h"

namespace ui {

static constexpr float kTop = 80;  // of the header's buttons

void ScreenView::Build(const Surface& ground) {
  _ground = &theme::CreateBackground(*this, ground);
  RectTransform& free = RectTransform::Create("Free", &GetTransform());
  free.Fill();
  auto& safe = free.GetObject().Add<foundation::SafeArea>();
  for (foundation::SafeAreaSide* side : {&safe.top, &safe.bottom, &safe.left, &safe.right})
    side->enabled = true;
  _content = &RectTransform::Create("Content", &free);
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

void ScreenView::SetupAsPopup(std::string_view titleKey) {
  _buttons->SetAnchors({1, 1}, {1, 1});
  _buttons->SetPivot({1, 1});
  _buttons->SetOffset({-theme::Margin, -kTop});
  theme::Dress(*_backButton, theme::ButtonStyle::Red);
  theme::RectOf(*_backButton).SetSize({theme::LeastTouch, theme::LeastTouch});
  _backButton->GetTransform().Children()[0].GetObject().Get<Image>()->sprite = Sprites::Find("cross");

  Text& title = theme::CreateText(*_content->Parent(), "", theme::Title().At(Align::Left));
  title.GetRect().SetAnchors({0, 1}, {1, 1});
  title.GetRect().SetOffsets({theme::Margin, -kTop - 110}, {-theme::Margin - 120, -kTop + 10});
  Localizer::ApplyLocalization(&title, ToUpper(Localizer::Localize(titleKey)));
}

AnimatedButton& ScreenView::AddHeaderButton(std::string name, std::string_view icon, core::Event<>& clicked) {
  auto& button = theme::CreateIconButton<AnimatedButton>(*_buttons, icon);
  button.GetObject().name = std::move(name);
  Own(button.Clicked.Add([&clicked] { clicked(); }));
  return button;
}

}  // namespace ui
