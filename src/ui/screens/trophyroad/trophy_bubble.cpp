#include "ui/screens/trophyroad/trophy_bubble.h"

#include "ui/kit/animated_button.h"
#include "ui/screens/trophyroad/road_style.h"

namespace ui {

TrophyRoadTrophyBubble& TrophyRoadTrophyBubble::Create(RectTransform& cell, std::string_view icon) {
  RectTransform& place = RectTransform::Create("TrophyBubble", &cell);
  place.SetPivot({0, 0.5f});
  place.SetSize({0, Height});
  auto& bubble = place.GetObject().Add<TrophyRoadTrophyBubble>();
  bubble._tip = &theme::Place(theme::CreateIcon(place, "play"), {}, {50, 50});
  RectTransform& pill = bubble.Build().GetRect();
  pill.SetAnchors({0, 0.5f}, {0, 0.5f});
  theme::Pin(theme::CreateIcon(pill, icon), {0, 0.5f}, {46, 0}, {64, 64});
  bubble.SetRestWidth(92, 90);
  return bubble;
}

Image& TrophyRoadTrophyBubble::Build() {
  _bubble = &theme::CreatePanel(*this, {Height, Height}, Surface(core::Color::White, Height / 2));
  _label = &theme::CreateText(*_bubble, "", theme::Strong(theme::Ink, 50).At(Align::Left));
  TextStyle style = _label->Style();
  style.cut = false;  // the text fades instead while the bubble closes
  style.leastScale = 1;
  _label->SetStyle(style);
  _label->color.a = 0;
  _bubble->GetObject().name = "Bubble";
  _bubble->GetObject().Add<AnimatedButton>().Clicked.Add<&TrophyRoadTrophyBubble::OnTooltipPress>(this);
  return *_bubble;
}

void TrophyRoadTrophyBubble::SetRestWidth(float width, float labelStart) {
  _restWidth = width;
  _labelStart = labelStart;
  _label->GetRect().Fill(labelStart, 0, 0, 0);
  if (!_openTween) Resize(width);
}

void TrophyRoadTrophyBubble::HangAt(float completion, bool onTheLeft) {
  constexpr float wayBegins = 306, wayEnds = 362;
  RectTransform& place = theme::RectOf(*this);
  place.SetAnchors({0, completion}, {0, completion});
  place.SetOffset({onTheLeft ? wayBegins : wayEnds, 0});
  const float away = onTheLeft ? -1 : 1;
  _tip->GetRect().SetOffset({16 * away, 0});
  _tip->GetRect().SetLocalScale({-away, 1, 1});
  _bubble->GetRect().SetPivot({onTheLeft ? 1.f : 0.f, 0.5f});
  _bubble->GetRect().SetOffset({22 * away, 0});
}

void TrophyRoadTrophyBubble::Resize(float width) { _bubble->GetRect().SetSize({width, Height}); }

void TrophyRoadTrophyBubble::SetValue(int32_t trophies) {
  if (std::exchange(_trophies, trophies) != trophies) _label->SetText(FormatTrophyString(trophies));
}

std::string TrophyRoadTrophyBubble::FormatTrophyString(int32_t trophies) const {
  return FormatTrophies(trophies);
}

void TrophyRoadTrophyBubble::AnimatePopUp(int32_t trophies) {
  if (_openTween) _openTween->Complete();
  SetValue(trophies);
  _audio.PlayTooltipAppear();
  GetTransform().SetLocalScale({});
  core::TweenLocalScale(GetTransform(), core::Vector3::One, 0.3f).Eased(core::Ease::OutBack);
  Open();
}

void TrophyRoadTrophyBubble::OnTooltipPress() {
  if (_openTween) return;
  _audio.PlayTooltipExpand();
  Open();
}

void TrophyRoadTrophyBubble::Open() {
  const float open = _labelStart + _label->Measure().x + 36;
  const auto resize = [this](float from, float to, float seconds) -> core::Tween& {
    return core::Tween::Run(*this, seconds,
                            [=, this](float progress) { Resize(core::LerpUnclamped(from, to, progress)); });
  };
  core::Sequence& sequence = core::Sequence::Create(*this);
  sequence.Insert(0.1, resize(_restWidth, open, 0.2f))
      .Insert(0.1, core::TweenTo(*_label, _label->color.a, 1, 0.1f));
  sequence.Insert(2.3, resize(open, _restWidth, 0.5f))
      .Insert(2.3, core::TweenTo(*_label, _label->color.a, 0, 0.25f));
  sequence.OnEnd([this] { OnTweenComplete(); });
  _openTween = &sequence;
}

}  // namespace ui
