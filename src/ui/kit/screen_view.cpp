#include "ui/kit/screen_view.h"

#include "engine/ui/layout.h"
#include "foundation/client/safe_area.h"
#include "ui/kit/animated_button.h"
#include "ui/theme/widgets.h"

namespace ui {

void ScreenView::Build(const Surface& ground) {
  _ground = &theme::CreateBackground(*this, ground);
  RectTransform& free = RectTransform::Create("Free", &GetTransform());
  free.Fill();
  auto& safe = free.GetObject().Add<foundation::SafeArea>();
  for (foundation::SafeAreaSide* side : {&safe.top, &safe.bottom, &safe.left, &safe.right}) side->enabled = true;
  _content = &RectTransform::Create("Content", &free);
  _content->Fill(0, 0, 0, HeaderHeight);

  constexpr float top = 80;
  _buttons = &RectTransform::Create("HeaderButtons", &free);
  _buttons->SetAnchors({0, 1}, {0, 1});
  _buttons->SetPivot({0, 1});
  _buttons->SetOffset({theme::Margin, -top});
  _buttons->GetObject().Add<Row>(StackStyle{.spacing = 20});
  _buttons->FitContent(true, true);
  AddHeaderButton("Back", "back", BackClicked).SoundType = ButtonSoundType::Back;
}

AnimatedButton& ScreenView::AddHeaderButton(std::string name, std::string_view icon, core::Event<>& clicked) {
  auto& button = theme::CreateIconButton<AnimatedButton>(*_buttons, icon);
  button.GetObject().name = std::move(name);
  Own(button.Clicked.Add([&clicked] { clicked(); }));
  return button;
}

}  // namespace ui
