#include "ui/screens/tower/scrolling_text.h"

#include "engine/core/time.h"
#include "engine/ui/enclosures.h"
#include "engine/ui/layout.h"
#include "ui/kit/localization/localization_support.h"
#include "ui/kit/localization/localizer.h"

namespace ui {

TowerOfFortuneScrollingTextView& TowerOfFortuneScrollingTextView::Create(theme::Parent parent) {
  Image& chip = theme::CreatePanel(parent, {}, theme::Chip);
  chip.takesTouches = false;
  auto& view = chip.GetObject().Add<TowerOfFortuneScrollingTextView>();
  RectTransform& room = RectTransform::Create("Room", &chip.GetTransform());
  room.Fill(20, 0, 20, 0);
  room.GetObject().Add<RectMask>().softness = {16, 0};
  RectTransform& line = RectTransform::Create("Line", &room);
  line.SetAnchors({0, 0.5f}, {0, 0.5f});
  line.SetPivot({0, 0.5f});
  line.GetObject().Add<Row>(StackStyle{.spacing = kGap, .align = 0});
  line.FitContent(true, true);
  view._scrollingElement = &line;
  for (core::Ref<Text>& text : view._textInstances)
    text = &theme::CreateText(line, "", theme::Strong(core::Color::White, 32));
  return view;
}

void TowerOfFortuneScrollingTextView::SetScrollingText(const LocalizedString& text) {
  _runsRight = LocalizationSupport::IsRightToLeft(text.Language);
  for (const core::Ref<Text>& instance : _textInstances) Localizer::ApplyLocalization(instance.Get(), text);
}

void TowerOfFortuneScrollingTextView::Update() {
  constexpr float speed = 70;
  const float length = _textInstances[0]->GetRect().Size().x + kGap;
  _currentScrollLength = std::fmod(_currentScrollLength + speed * core::Time::Delta(), length);
  _scrollingElement->SetOffset({_runsRight ? _currentScrollLength - length : -_currentScrollLength, 0});
}

}  // namespace ui
