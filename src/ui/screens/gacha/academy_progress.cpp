/*
 * Draws and animates two progress bars and a swelling effect for coloured letters. The shard bar
 * turns a list of steps into one sequence, whose callbacks advance the count, the label and the
 * caller's onPull as the fill moves. Short effects such as the flash, the lit edge and the jumping
 * shard run as separate tweens beside it, so skipping must both complete the sequence and reset
 * those effects. SetReward() has to come before a Play() that reaches a reward, since the
 * announcement uses the amount stored there.
 */
#include "ui/screens/gacha/academy_progress.h"

#include "engine/core/scene_object.h"
#include "engine/core/tween.h"
#include "foundation/client/haptic_service.h"
#include "presentation/hud/skills/signature_move_shard.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/localized_widgets.h"

namespace ui {

using core::Color;
using core::Ease;
using core::Tween;
using core::Vector3;
using theme::Tone;
using Step = AcademyShardBarSteps::Step;

void TextHighlightPop::Play(Text& text, float duration) {
  constexpr float peak = 1.3f;
  TextHighlightPop* pop = text.GetObject().Get<TextHighlightPop>();
  if (!pop) pop = &text.GetObject().Add<TextHighlightPop>();
  Tween::KillAll(*pop);
  core::Sequence::Create(*pop)
      .Append(core::TweenTo(*pop, pop->_scale, peak, 0.4f * duration).Eased(Ease::OutBack))
      .Append(core::TweenTo(*pop, pop->_scale, 1, 0.6f * duration).Eased(Ease::OutBack));
}

void TextHighlightPop::Stop(Text& text) {
  TextHighlightPop* const pop = text.GetObject().Get<TextHighlightPop>();
  if (!pop) return;
  Tween::KillAll(*pop);
  pop->_scale = 1;
}

// Needs a Text on the same object, which Play() ensures by adding the effect to the text's own
// object.
void TextHighlightPop::Awake() {
  _text = GetObject().Get<Text>();
  _text->AddEffect(*this);
}

void TextHighlightPop::OnDestroy() {
  if (_text) _text->RemoveEffect(*this);
}

// Works in two passes: the first finds the box around all coloured letters, the second scales
// their corners about its middle. If the box runs from x = 100 to 140, a scale of 1.3 moves the
// corner at 140 to 120 + 20 * 1.3 = 146. Coloured letters in separate places share one middle, so
// they also move apart. Without any, neither pass changes a thing.
void TextHighlightPop::ModifyMesh(std::span<Quad> letters) {
  if (_scale == 1) return;
  const auto& places = _text->Layout().Letters();
  // The box starts inside out, so the first corner replaces both limits.
  core::Vector2 least = core::Vector2::One * std::numeric_limits<float>::max(), most = least * -1;
  const auto forEach = [&](const auto& change) {
    for (size_t i = 0; i < letters.size(); ++i)
      if (places[i].color)
        for (core::Vector2& corner : letters[i].corners) change(corner);
  };
  forEach([&](core::Vector2 corner) {
    least = {std::min(least.x, corner.x), std::min(least.y, corner.y)};
    most = {std::max(most.x, corner.x), std::max(most.y, corner.y)};
  });
  const core::Vector2 middle = (least + most) * 0.5f;
  forEach([&](core::Vector2& corner) { corner = middle + (corner - middle) * _scale; });
}

// The way to the jackpot

GachaProgressBarPresenter& GachaProgressBarPresenter::Create(theme::Parent parent) {
  RectTransform& rect = RectTransform::Create("Progress", &parent.transform);
  rect.SetSize(Size);
  auto& view = rect.GetObject().Add<GachaProgressBarPresenter>();
  Bar& bar = theme::CreateProgressBar(rect, Tone::Green);
  bar.GetRect().SetAnchors({0, 0.5f}, {1, 0.5f});
  // The bar stretches with its parent and leaves 112 at the right for the jackpot: 982 - 112 = 870
  // wide, and 64 high.
  bar.GetRect().SetOffsets({0, -32}, {-112, 32});
  bar.inset = 8;
  view._progressBar = &bar;
  view._jackpot = &theme::CreatePanel(rect, {128, 128}, Surface(theme::Ink, 64).Border(6));
  theme::Pin(*view._jackpot, {1, 0.5f}, {-64, 0}, {128, 128});
  theme::Place(presentation::GleamAsShard(theme::CreateIcon(*view._jackpot, "shard")), {0, 10}, {92, 92});
  view._amount = &theme::CreateText(*view._jackpot, "", theme::Number(44));
  theme::Place(*view._amount, {0, -44}, {150, 54});
  // The tick takes the place of the amount, so just one of them may be active; SetupShardAmounts()
  // and SetChecked() each switch both.
  view._check = &theme::Place(theme::CreateIcon(*view._jackpot, "check"), {0, -44}, {62, 62});
  view._check->color = Tone::Green.light;
  view._check->GetObject().SetActive(false);
  return view;
}

void GachaProgressBarPresenter::SetupShardAmounts(int32_t jackpotAmount) {
  _amount->SetText("x" + std::to_string(jackpotAmount));
  _amount->GetObject().SetActive(true);
  _check->GetObject().SetActive(false);
}

void GachaProgressBarPresenter::SetChecked() {
  _amount->GetObject().SetActive(false);
  _check->GetObject().SetActive(true);
}

// Starts from the value the bar shows now, so a fill that is cut short continues from there. The
// earlier tween must be killed first, or both would write to the same value.
Tween& GachaProgressBarPresenter::GetFillTween(float levelProgress) {
  if (_fillAnimation) _fillAnimation->Kill();
  Tween& fill = core::TweenTo(*_progressBar, _progressBar->value, levelProgress, FillSeconds);
  _fillAnimation = &fill;
  return fill;
}

// The promised shards

namespace {

// The image itself is the tween's target, which lets KillAll() on that image stop the fade.
Tween& Fade(Image& image, float alpha, float seconds) {
  return core::TweenTo(image, image.color.a, alpha, seconds);
}
Tween& Scale(core::Behaviour& widget, float scale, float seconds) {
  return core::TweenLocalScale(widget.GetTransform(), Vector3::One * scale, seconds);
}
Tween& Turn(core::Behaviour& widget, float degrees, float seconds) {
  return core::TweenLocalRotation(widget.GetTransform(), core::Quaternion::Euler({0, 0, degrees}), seconds);
}

}  // namespace

float AcademyShardProgressView::Fraction(int32_t filled, int32_t maxDraws) {
  // With ten draws, the filled part always ends at one of the dividers in the bar's picture.
  constexpr float ends[] = {0.0858f, 0.1766f, 0.2675f, 0.3583f, 0.4491f, 0.54f, 0.6308f, 0.7217f, 0.8125f, 1};
  // Also keeps the index below from becoming -1.
  if (filled < 1) return 0;
  // Three of ten gives ends[2] = 0.2675, and twelve of ten is capped at the last entry, 1. Another
  // size is divided evenly: three of eight gives 0.375.
  if (maxDraws == std::ssize(ends)) return ends[std::min(filled, maxDraws) - 1];
  return std::min(float(filled) / float(std::max(maxDraws, 1)), 1.f);
}

AcademyShardProgressView& AcademyShardProgressView::Create(theme::Parent parent) {
  Image& panel = theme::CreatePanel(parent, Size, Surface(theme::Night.WithAlpha(0.62f), 36));
  panel.GetObject().name = "ShardProgress";
  auto& view = panel.GetObject().Add<AcademyShardProgressView>();
  const auto strip = [&](Text& text) {
    text.GetRect().SetAnchors({0, 1}, {0, 1});
    text.GetRect().SetPivot({0, 0.5f});
    text.GetRect().SetOffset({36, -50});
    text.GetRect().SetSize({800, 64});
    return &text;
  };
  view._nextShards = strip(theme::CreateText(panel, "", theme::Strong(Color::White, 42).At(Align::Left)));
  Image& track = theme::CreatePanel(panel, {}, Surface(Color::White.WithAlpha(0.16f), 24));
  theme::Pin(track, {0, 1}, {436, -130}, {800, 72});
  view._track = &track.GetRect();
  view._fill = &theme::CreatePanel(track, {}, Surface(Tone::Epic.Fill(), 24));
  // White without alpha, so the gradient fades in opacity alone and its colour stays white.
  const Color clear = Color::White.WithAlpha(0);
  view._edge = &theme::CreatePanel(*view._fill, {},
                                   Surface(Fill({{0, clear}, {0.5f, Color::White}, {1, clear}}, 90), 22));
  // Anchored to the right side of the fill, its parent, so the light travels with the fill's end
  // without being moved itself.
  view._edge->GetRect().SetAnchors({1, 0}, {1, 1});
  view._edge->GetRect().SetOffsets({-44, 0}, {});
  view._edge->color.a = 0;
  view._flash = &theme::CreatePanel(track, {}, Surface(Color::White, 24));
  view._flash->color.a = 0;
  for (int32_t i = 1; i < 10; ++i) {
    Image& divider = theme::CreatePanel(track, {}, Surface(theme::Shade));
    // Uses the same table as the fill, which keeps the dividers and the ends of the pulls aligned.
    theme::Pin(divider, {Fraction(i, 10), 0.5f}, {}, {6, 72});
    view._dividers.push_back(&divider);
  }
  view._glow = &theme::Pin(theme::CreateIcon(panel, "glow"), {1, 0.5f}, {-109, 12}, {190, 190});
  view._glow->color.a = 0.4f;
  view._shard = &theme::Pin(presentation::GleamAsShard(theme::CreateIcon(panel, "")), {1, 0.5f}, {-109, 20},
                            {120, 120});
  view._badge = &theme::CreatePanel(panel, {}, Surface(theme::Ink, 20).Border(4));
  theme::Pin(*view._badge, {1, 0}, {-105, 45}, {110, 52});
  view._amount = &theme::CreateText(*view._badge, "", theme::Strong(Color::White, 38));
  view._reward = &theme::CreateText(panel, "", theme::Number(56));
  theme::Pin(*view._reward, {0, 1}, {436, -130}, {780, 72});
  // Must follow the creation of the widgets, since it dereferences the label, shard, badge, glow
  // and reward text. It also hides the reward text until a reward is won.
  view.ResetEffects();
  return view;
}

// The width comes from the anchors, as a share of the track, so the offsets must be zero. An
// almost empty fill is switched off, and the edge inside it goes too.
void AcademyShardProgressView::SetFillFraction(float fraction) {
  _fill->GetObject().SetActive(fraction > 0.001f);
  _fill->GetRect().SetAnchors({0, 0}, {fraction, 1});
  _fill->GetRect().SetOffsets({}, {});
}

void AcademyShardProgressView::RenderLabel(bool complete) {
  const int32_t left = _maxDraws - _filled;
  if (complete)
    Localizer::ApplyLocalization(_nextShards.Get(), "gacha_academy_bar_complete");
  else if (left <= 1)
    Localizer::ApplyLocalization(_nextShards.Get(), "gacha_academy_next_shards_in_one_pull");
  else
    Localizer::ApplyLocalization(_nextShards.Get(), "gacha_academy_next_shards_in_pulls", {left});
  // The dividers were placed for ten draws and would be wrong for any other number.
  for (const auto& divider : _dividers) divider->GetObject().SetActive(_maxDraws == 10);
}

// A running animation is completed first, because its remaining callbacks would otherwise
// overwrite the values set here. The maximum is raised to at least 1 before it serves as the upper
// limit of the clamp.
void AcademyShardProgressView::SetProgress(int32_t filled, int32_t maxDraws) {
  CompleteAnimation();
  _maxDraws = std::max(maxDraws, 1);
  _filled = std::clamp(filled, 0, _maxDraws);
  SetFillFraction(Fraction(_filled, _maxDraws));
  RenderLabel(false);
}

void AcademyShardProgressView::SetReward(int32_t amount, std::shared_ptr<Sprite> shard) {
  _rewardAmount = amount;
  _amount->SetText("x" + std::to_string(amount));
  // The null check has to come before the move below, which empties the pointer.
  for (const auto& part : {_shard, _glow, _badge}) part->GetObject().SetActive(shard != nullptr);
  _shard->sprite = std::move(shard);
}

// Completing an earlier run comes first, so its callbacks are finished before the new ones are
// stored; its end also clears _onPull. Without steps, onComplete runs at once and no sequence is
// made.
void AcademyShardProgressView::Play(const std::vector<Step>& steps, std::function<void()> onPull,
                                    std::function<void()> onComplete) {
  CompleteAnimation();
  if (steps.empty()) {
    if (onComplete) onComplete();
    return;
  }
  _onPull = std::move(onPull);
  core::Sequence& sequence = core::Sequence::Create(*this);
  for (const Step& step : steps)
    step.Kind == AcademyShardBarSteps::Kind::Fill ? AppendFill(sequence, step) : AppendReward(sequence, step);
  sequence.Wait(0.8);
  sequence.OnEnd([this, onComplete = std::move(onComplete)] {
    // Both members are cleared before onComplete runs, so that it can start another Play() without
    // having the new state wiped.
    _sequence = nullptr;
    _onPull = nullptr;
    if (onComplete) onComplete();
  });
  _sequence = &sequence;
}

// Moves the picture alone; _filled changes in TickPull(). The unclamped blend lets an easing go
// beyond the two ends.
Tween& AcademyShardProgressView::MoveFill(float from, float to, float seconds) {
  return Tween::Run(*this, seconds, [this, from, to](float progress) {
    SetFillFraction(core::LerpUnclamped(from, to, progress));
  });
}

// The more pulls, the less time each takes.
void AcademyShardProgressView::AppendFill(core::Sequence& sequence, const Step& step) {
  const int32_t count = step.To - step.From;
  // One pull takes 0.3 s. Several share 1.2 s within limits: 5 get 0.12 s each (0.24 capped), 12
  // get 0.1 s, and 20 get 0.07 s (raised from 0.06). Three quarters of that is movement, the rest
  // a pause, which the last pull leaves out.
  const float seconds = count == 1 ? 0.3f : std::clamp(1.2f / float(count), 0.07f, 0.12f);
  constexpr float moving = 0.75f;
  // The values are set when the step begins to play, not now, because all steps are queued in
  // advance. The step is captured by copy, as the caller's list may be gone by then.
  sequence.Call([this, step] {
    _maxDraws = step.Max;
    _filled = step.From;
    LightEdge(true);
  });
  for (int32_t draw = step.From; draw < step.To; ++draw) {
    sequence.Append(MoveFill(Fraction(draw, step.Max), Fraction(draw + 1, step.Max), seconds * moving))
        .Call([this] { TickPull(); });
    if (draw + 1 < step.To) sequence.Wait(seconds * (1 - moving));
  }
  sequence.Call([this, from = Fraction(step.From, step.Max), to = Fraction(step.To, step.Max)] {
    LightEdge(false);
    Flash(from, to);
  });
}

// Runs once for each pull, after the fill has reached it. When skipping, the count, label and
// onPull still catch up, and only the swell and the vibration are left out.
void AcademyShardProgressView::TickPull() {
  ++_filled;
  RenderLabel(_filled >= _maxDraws);
  if (_onPull) _onPull();
  if (_skipping) return;
  TextHighlightPop::Play(*_nextShards, 0.36f);
  foundation::HapticService::PlayAcademyPullTick();
}

void AcademyShardProgressView::AppendReward(core::Sequence& sequence, const Step& step) {
  sequence.Wait(0.14)
      .Call([this, pulls = step.Pulls] {
        // The pulls of a reward step have no movement of their own, so they are reported together
        // here, which keeps the caller's count complete.
        for (int32_t i = 0; i < pulls; ++i)
          if (_onPull) _onPull();
        RenderLabel(true);
        if (_skipping) return;
        foundation::HapticService::PlayAcademyBarComplete();
        WinShard();
      })
      .Wait(0.95)
      .Append(MoveFill(1, 0, 0.3f).Eased(Ease::OutCubic))
      .Call([this, max = step.Max] {
        // For a reward, Max is the size of the bar that starts afterwards, so it takes effect only
        // once the old bar has emptied.
        _maxDraws = max;
        _filled = 0;
        RenderLabel(false);
      })
      .Wait(0.12);
}

// The fade is not part of the main sequence, so completing that would not finish it;
// CompleteAnimation() clears the edge itself.
void AcademyShardProgressView::LightEdge(bool isLit) {
  if (_skipping) return;
  Tween::KillAll(*_edge);
  Fade(*_edge, isLit ? 1.f : 0.f, 0.2f);
}

void AcademyShardProgressView::Flash(float from, float to) {
  if (_skipping) return;
  Tween::KillAll(*_flash);
  // Covers just the stretch the step has filled: 3 to 5 of ten lights the track from 0.2675 to
  // 0.4491.
  _flash->GetRect().SetAnchors({from, 0}, {to, 1});
  _flash->GetRect().SetOffsets({}, {});
  _flash->color.a = 0.85f;
  Fade(*_flash, 0, 0.52f);
}

// The shard jumps, then its number, while a text announces the reward.
void AcademyShardProgressView::WinShard() {
  // Begins from the resting state, so a second reward in the same run doesn't build on a
  // half-finished jump. The longest effect, the text, lasts 1.1 s and ends while the bar is
  // emptying.
  ResetEffects();
  core::Sequence::Create(*_shard)
      .Append(Scale(*_shard, 1.28f, 0.27f))
      .Join(Turn(*_shard, 6, 0.27f))
      .Join(Fade(*_glow, 1, 0.27f))
      .Append(Scale(*_shard, 0.94f, 0.27f).Eased(Ease::InOutQuad))
      .Join(Turn(*_shard, -3, 0.27f))
      .Append(Scale(*_shard, 1, 0.36f).Eased(Ease::OutBack))
      .Join(Turn(*_shard, 0, 0.36f))
      .Join(Fade(*_glow, 0.4f, 0.36f));
  core::Sequence::Create(*_badge)
      .Wait(0.2)
      .Append(Scale(*_badge, 1.6f, 0.24f))
      .Append(Scale(*_badge, 1, 0.36f).Eased(Ease::OutBack));
  Localizer::ApplyLocalization(_reward.Get(), "gacha_academy_shards_reward", {_rewardAmount});
  _reward->GetTransform().SetLocalScale(Vector3::One * 0.6f);
  // The return type is spelled out because a lambda would otherwise deduce a Tween by value, not a
  // reference.
  const auto fade = [this](float alpha) -> Tween& {
    return core::TweenTo(*_reward, _reward->color.a, alpha, 0.22f);
  };
  core::Sequence::Create(*_reward)
      .Append(Scale(*_reward, 1.12f, 0.22f))
      .Join(fade(1))
      .Append(Scale(*_reward, 1, 0.165f))
      .Wait(0.495)
      .Append(Scale(*_reward, 1.05f, 0.22f))
      .Join(fade(0));
}

// Tweens are killed before the resting values are set, or they could overwrite them. The edge and
// flash are left alone on purpose: WinShard() calls this 0.14 s after a fill, while its flash of
// 0.52 s is still fading.
void AcademyShardProgressView::ResetEffects() {
  TextHighlightPop::Stop(*_nextShards);
  for (const auto& image : {_shard, _badge, _glow}) {
    Tween::KillAll(*image);
    image->GetTransform().SetLocalScale(Vector3::One);
  }
  _shard->GetTransform().SetLocalRotation({});
  _glow->color.a = 0.4f;
  Tween::KillAll(*_reward);
  _reward->color.a = 0;
}

void AcademyShardProgressView::CompleteAnimation() {
  if (!_sequence) return;
  // Taken out of the member first, so a callback that calls SetProgress(), Play() or this method
  // again returns at the check above instead of completing the sequence twice. The local Ref still
  // refers to it meanwhile.
  const core::Ref<core::Sequence> sequence = std::exchange(_sequence, nullptr);
  // Must enclose Complete(), which runs the remaining callbacks; they read the flag to leave out
  // effects and vibrations.
  _skipping = true;
  sequence->Complete();
  _skipping = false;
  ResetEffects();
  for (const auto& light : {_edge, _flash}) {
    Tween::KillAll(*light);
    light->color.a = 0;
  }
}

}  // namespace ui
