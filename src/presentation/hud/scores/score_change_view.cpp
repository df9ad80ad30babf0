#include "presentation/hud/scores/score_change_view.h"

#include "engine/core/routine.h"
#include "engine/core/scene_object.h"
#include "engine/core/tween.h"
#include "engine/render/camera.h"
#include "engine/ui/enclosures.h"
#include "engine/ui/image.h"
#include "engine/ui/sprite.h"
#include "foundation/client/quality_wrapper.h"
#include "presentation/hud/scores/football_goal_banner_view.h"
#include "presentation/hud/scores/football_goal_vfx.h"
#include "presentation/hud/scores/score_color_code.h"
#include "presentation/shown_champion.h"
#include "ui/kit/club_badge_view.h"
#include "ui/theme/surfaces.h"
#include "ui/theme/widgets.h"

namespace presentation {

using ui::RectTransform;
namespace theme = ui::theme;

namespace {

// The course of the animation, in seconds at an intermission of one second.
constexpr float kOpaque = 0.3f, kNewScore = 0.4f, kEnd = 2;
constexpr float kClear = 1.4f, kGone = 1.7f;  // leaves the court visible for the next serve
constexpr float kChangeWidth = 620, kChangeHeight = 300;
constexpr float kOuterEdge = 582;  // of the plates, from the middle: just outside the screen
constexpr size_t kNobody = 2;

// A new score flares up and cools down.
const ScoreColorCode& NewScoreColors() {
  using core::Color;
  static const ScoreColorCode colors(
      {{{0, Color::White}, {0.1f, theme::Rgb(0xFFD23A)}, {1, Color::White}}, {}},
      {{{0, theme::Shade}, {0.1f, theme::Rgb(0x9A3A00)}, {1, theme::Shade}}, {}});
  return colors;
}

}  // namespace

void DressPlate(ui::Image& plate, ui::Text& name, const theme::Tone& tone) {
  plate.surface.fill = ui::Fill(tone.dark, tone.light, plate.surface.fill.angle);
  plate.surface.baseColor = tone.foot;
  name.look.outlineColor = tone.line;
}

GameplayScoreChangeView& GameplayScoreChangeView::Create(core::Transform& parent) {
  RectTransform& rect = RectTransform::Create("GameplayScoreChangeView", &parent);
  rect.SetAnchors({0, 0.5f}, {1, 0.5f});
  rect.SetSizeDelta({0, kChangeHeight * 2});
  rect.SetOffset({0, Above});
  rect.GetObject().Add<ui::Group>().takesTouches = false;
  auto& view = rect.GetObject().Add<GameplayScoreChangeView>();
  view._sides = {view.CreateSide(false), view.CreateSide(true)};
  view._goalBanner = &FootballGoalBannerView::Create(rect);
  view.GetObject().SetActive(false);
  return view;
}

GameplayScoreChangeView::Side GameplayScoreChangeView::CreateSide(bool isVisitor) {
  const theme::Tone& tone = isVisitor ? theme::Tone::Opponent : theme::Tone::Player;
  ui::Surface surface = ui::Surface({tone.dark, tone.light, isVisitor ? -90.f : 90.f})
                            .Slant(isVisitor ? -60.f : 0, isVisitor ? 0 : 60.f)
                            .Base(14, tone.foot)
                            .Gloss(0.18f)
                            .Shadow(30, 16);
  ui::Image& plate = theme::CreatePanel(*this, {kChangeWidth, kChangeHeight}, surface);
  theme::Place(plate, {isVisitor ? 262.f : -262.f, 0}, {kChangeWidth, kChangeHeight});
  Side side;
  side.plate = &plate.GetRect();
  const float inwards = isVisitor ? -1 : 1;
  // Speech bubbles appear above one plate and below the other, so that they hide no score.
  side.speaker = &RectTransform::Create("speaker", &plate.GetTransform());
  side.speaker->SetSize({});
  side.speaker->SetOffset({inwards * -140, inwards * 125});
  side.score =
      &theme::Place(theme::CreateText(plate, "0", theme::Number(190)), {inwards * 128, 10}, {240, 240});
  side.legendBackground = &theme::CreateIcon(plate, "glow", 340);
  side.legendBackground->GetObject().name = "legendBackground";
  side.legendBackground->color = theme::PaleGold;
  side.legendBackground->GetRect().SetOffset({inwards * -140, 34});
  side.legendBackground->GetObject().SetActive(false);
  side.portrait = &theme::CreatePortrait(plate, "", 170, tone);
  side.portrait->GetRect().SetOffset({inwards * -140, 34});
  side.portrait->GetObject().SetActive(false);
  side.name =
      &theme::Place(theme::CreateText(plate, "", theme::Caption(tone, 44)), {inwards * -140, 10}, {260, 54});
  side.name->SetTags(false);
  return side;
}

void GameplayScoreChangeView::Setup(const std::string& playerName, const std::string& opponentName,
                                    float intermission) {
  _sides[0].name->SetText(playerName);
  _sides[1].name->SetText(opponentName);
  if (intermission > 0) _speed = 1 / intermission;
}

void GameplayScoreChangeView::SwapPlayersColors(bool swapped) {
  for (const bool isVisitor : {false, true}) {
    const Side& side = _sides[isVisitor];
    DressPlate(*side.plate->GetObject().Get<ui::Image>(), *side.name,
               isVisitor != swapped ? theme::Tone::Opponent : theme::Tone::Player);
  }
}

void GameplayScoreChangeView::SetupCharacters(const ShownChampion& player, const ShownChampion& opponent) {
  SetupCharacter(0, player);
  SetupCharacter(1, opponent);
}

void GameplayScoreChangeView::SetupCharacter(size_t side, const ShownChampion& champion) {
  if (champion.Picture.empty()) return;
  ui::Image& portrait = *_sides[side].portrait;
  portrait.sprite = ui::Sprites::Find(champion.Picture);
  portrait.surface.fill = champion.Ground;
  portrait.GetObject().SetActive(true);
  _sides[side].legendBackground->GetObject().SetActive(champion.IsLegendary);
  ui::RectTransform& name = _sides[side].name->GetRect();
  name.SetOffset({name.Offset().x, -88});  // makes room for the portrait
}

void GameplayScoreChangeView::SetupClubInfo(const Club& player, const Club& opponent) {
  for (const auto& [side, club] : {std::pair(&_sides[0], &player), {&_sides[1], &opponent}}) {
    if (*club && (*club)->Name.empty()) continue;
    auto& label = ui::ClubBadgeAndNameView::Create(*side->plate);
    *club ? label.SetupClubInfo((*club)->Name, (*club)->Badge) : label.SetupNoClub();
    theme::Place(label, {side == &_sides[0] ? -280.f : 280.f, -kChangeHeight / 2 - 16}, {310, 60});
    theme::RectOf(label).SetPivot({side == &_sides[0] ? 0.f : 1.f, 0.5f});
    theme::RectOf(label).FitContent(true, false);  // grows from its outer end inwards
  }
}

void GameplayScoreChangeView::Play(size_t winner, const std::string& homeScore,
                                   const std::string& visitorScore, bool isFootballGoal) {
  if (_animation) _animation->Kill();
  const std::array scores{homeScore, visitorScore};
  // If the score hasn't changed, this introduces a match.
  const size_t shown = std::exchange(_scores, scores) == scores ? kNobody : winner;
  _isScoreNew = true;
  GetObject().SetActive(true);
  _animation = &core::Tween::Run(*this, kEnd / _speed, [this, shown](float t) { Show(shown, t * kEnd); })
                    .Eased(core::Ease::Linear)
                    .OnEnd([this] { End(); });
  if (!isFootballGoal) return;
  constexpr float burstDelay = 0.1f;
  _goalBanner->DisplayGoalMessage();
  StartRoutine(core::CallAfter(burstDelay, [this, winner] { FootballGoalVfx::Play(*_sides[winner].plate); }));
}

void GameplayScoreChangeView::SetGameplayCamera(render::Camera& camera) { _gameplayCamera = &camera; }

void GameplayScoreChangeView::Blur(float strength) const {
  if (!_gameplayCamera || !foundation::BlurSettings::IsUiStaticBlurEnabled()) return;
  // A start of −1 blurs the whole picture.
  _gameplayCamera->post.tiltShift = {.enabled = strength > 0, .opacity = strength, .start = -1};
}

// Both plates come in from the sides. Then the new score jumps out, larger on the winner's plate.
void GameplayScoreChangeView::Show(size_t winner, float time) {
  const float in = core::SmoothStep(0, 1, time / kOpaque), out = core::Clamp01((kGone - time) / kOpaque);
  GetObject().Get<ui::Group>()->alpha = std::min(in, out);
  Blur(std::min(in, core::Clamp01((kClear - time) / kOpaque)));
  if (time >= kNewScore && std::exchange(_isScoreNew, false)) UpdateScore();
  for (size_t i = 0; i < 2; ++i) {
    const float side = i == 0 ? -1 : 1;
    const bool isWinner = i == winner;
    const float jump = isWinner ? core::Clamp01(1 - std::abs(time - kNewScore - 0.12f) / 0.2f) : 0;
    const float size = 1 + 0.4f * jump;
    _sides[i].score->GetTransform().SetLocalScale({size, size, 1});
    const float age = isWinner ? core::Clamp01((time - kNewScore) / (kClear - kNewScore)) : 0;
    _sides[i].score->look.fill = NewScoreColors().GetFillColor(age);
    _sides[i].score->look.outlineColor = NewScoreColors().GetBorderColor(age);
    const float large = winner == kNobody ? 1 : isWinner ? 1.06f : 0.94f;
    _sides[i].plate->SetLocalScale({large, large, 1});
    _sides[i].plate->SetOffset({side * (kOuterEdge - kChangeWidth / 2 * large + (1 - in) * 700), 0});
  }
}

void GameplayScoreChangeView::UpdateScore() {
  for (size_t i = 0; i < 2; ++i) _sides[i].score->SetText(_scores[i]);
  ScoreShown.Raise();
}

void GameplayScoreChangeView::Hide() {
  if (_animation) _animation->Kill();
  if (std::exchange(_isScoreNew, false)) UpdateScore();
  End();
}

void GameplayScoreChangeView::End() {
  Blur(0);
  _goalBanner->StopGoalMessage();
  GetObject().SetActive(false);
  ScoreChangeEnded.Raise();
}

}  // namespace presentation
