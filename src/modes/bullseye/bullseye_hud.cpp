/*
 * Builds the bullseye HUD and keeps its plates, round messages and hint panel up to date. Create
 * makes everything once and leaves it hidden; IntroStarted shows the hint about locked stats, and
 * GameplayStarted swaps it for the plates. Setup has to supply the prizes before SetScore can find
 * the next one, and ResetTurnCounter sets the numbering and the look that DisplayRoundMessage
 * uses. Round messages and the ending share one panel but have separate animations, as only the
 * former hide it again.
 */
#include "modes/bullseye/bullseye_hud.h"

#include "engine/core/scene_object.h"
#include "engine/ui/sprite.h"
#include "ui/kit/fx/fx_action_player.h"
#include "ui/kit/fx/fx_effects.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/localized_widgets.h"

namespace modes {

namespace theme = ui::theme;

namespace {

constexpr float kHudShade = 380, kHudMiddle = 142, kHudHeight = 98;

// A panel with an icon and a number, at the top of the screen.
struct Plate {
  ui::Image &panel, &icon;
  ui::Text& number;
};
Plate CreatePlate(ui::RectTransform& rect, core::Vector2 corner, float x, float width, bool isOpponentSide,
                  const char* icon, const char* name) {
  ui::Image& panel = theme::Pin(theme::CreatePanel(rect, {}, theme::HudPlate(isOpponentSide)), corner,
                                {x, -kHudMiddle}, {width, kHudHeight});
  panel.takesTouches = false;
  ui::Image& picture = theme::Pin(theme::CreateIcon(panel, icon), {0, 0.5f}, {66, 0}, {92, 92});
  ui::Text& words = theme::CreateText(panel, "", theme::Number(60));
  // The left margin ends where the icon does: its middle is at 66 and it is 92 wide, so it reaches
  // 66 + 46 = 112.
  words.GetRect().Fill(112, 0, 20, 0);
  words.GetObject().name = name;
  return {panel, picture, words};
}

}  // namespace

BullseyeHUDView& BullseyeHUDView::Create(core::Transform& parent) {
  ui::RectTransform& whole = ui::RectTransform::Create("BullseyeHUDView", &parent);
  whole.Fill();
  auto& view = whole.GetObject().Add<BullseyeHUDView>();
  ui::RectTransform& rect = ui::RectTransform::Create("Numbers", &whole);
  rect.Fill();
  // The plates have a parent of their own, so they can be hidden while the message and the hint,
  // which hang on the view itself, still show.
  view._hideUntilStart = &rect.GetObject();
  ui::Image& ground = theme::CreatePanel(rect, {}, theme::HudShade);
  ground.takesTouches = false;
  ground.GetRect().SetAnchors({0, 1}, {1, 1});
  ground.GetRect().SetOffsets({0, -kHudShade}, {0, 0});

  const Plate score = CreatePlate(rect, {0, 1}, 190, 320, false, "target", "score");
  const Plate prize = CreatePlate(rect, {0.5f, 1}, 0, 330, false, "green_bullseye_bag", "nextPrize");
  const Plate balls = CreatePlate(rect, {1, 1}, -160, 260, true, "ball", "balls");
  view._score = &score.number;
  view._nextPrizeGroup = &prize.panel;
  view._nextPrizeBagImage = &prize.icon;
  view._nextPrizeScore = &prize.number;
  view._ballsLeftPlate = &balls.panel;
  view._ballsLeftImage = &balls.icon;
  view._ballsLeft = &balls.number;
  view.CreateMessage();
  view.CreateLockedStats();
  view.ShowHUDElements(false);
  return view;
}

void BullseyeHUDView::CreateMessage() {
  ui::Image& group =
      theme::Place(theme::CreatePanel(*this, {}, theme::HudPlate(false)), {0, 330}, {760, 190});
  group.takesTouches = false;
  group.GetObject().name = "Message";
  _gameMessage = &theme::CreateText(group, "", theme::GoldTitle(104));
  _gameMessage->GetRect().Fill(30, 0, 30, 0);
  _gameMessageAnimation = &GetObject().Add<ui::FxActionPlayer>();
  constexpr double shown = 1.4, fade = 0.25;
  // A round message fades in within 0.25 seconds, and from 1.4 seconds on it fades out, so it is
  // gone after 1.65.
  _gameMessageAnimation->AddAction({std::make_shared<ui::FxAlphaEffect>(), &group.GetObject(), fade});
  auto fadeOut = std::make_shared<ui::FxAlphaEffect>();
  // Swapping the ends turns the fade-in into a fade-out.
  std::swap(fadeOut->StartAlpha, fadeOut->FinalAlpha);
  _gameMessageAnimation->AddAction({std::move(fadeOut), &group.GetObject(), fade, shown});
  // Has no fade-out, so an ending stays in view.
  _gameEndAnimation = &GetObject().Add<ui::FxActionPlayer>();
  _gameEndAnimation->AddAction({std::make_shared<ui::FxAlphaEffect>(), &group.GetObject(), fade});
  _gameMessageGroup = &group;
  // Whether this object is active is also what IsDisplayingMessage reports.
  group.GetObject().SetActive(false);
}

// Explains why strokes differ from the player's usual ones.
void BullseyeHUDView::CreateLockedStats() {
  ui::Image& group =
      theme::Pin(theme::CreatePanel(*this, {}, theme::DarkPanel), {0.5f, 1}, {0, -330}, {960, 300});
  group.takesTouches = false;
  group.GetObject().name = "LockedStats";
  theme::Pin(theme::CreateIcon(group, "target"), {0, 0.5f}, {140, 0}, {200, 200});
  ui::CreateLocalizedText(group, "bullseye_locked_stats", theme::Strong(core::Color::White, 46).Wrapped())
      .GetRect()
      .Fill(270, 24, 36, 24);
  _lockedStatsGroup = &group.GetObject();
  _lockedStatsAnimation = &group.GetObject().Add<ui::FxActionPlayer>();
  _lockedStatsAnimation->AddAction({std::make_shared<ui::FxAlphaEffect>(), &group.GetObject(), 0.3});
  group.GetObject().SetActive(false);
}

void BullseyeHUDView::Setup(std::vector<BullseyeHUDRewardInfo> rewardInfos) {
  _rewardInfos = std::move(rewardInfos);
  // No real score is -1, so the call below gets past its check for changes and shows the new
  // prizes even if the score was already 0.
  _shownScore = -1;
  SetScore(0);
}

// Leaves the plate at "--", which stands for 0, until another count is set.
void BullseyeHUDView::ResetBallsLeft(bool goldenBalls) {
  _ballsLeftPlate->surface = goldenBalls ? theme::CardSurface(theme::Tone::Gold) : theme::HudPlate(true);
  _ballsLeftImage->sprite = ui::Sprites::Find(goldenBalls ? "golden_ball" : "ball");
  SetBallsLeft(0);
}
void BullseyeHUDView::ResetTurnCounter(bool goldenBalls, int32_t roundStart) {
  _goldenBalls = goldenBalls;
  _roundStart = roundStart;
}

// SetBallsLeft and SetScore are called in every step, so they only act on changes.
void BullseyeHUDView::SetBallsLeft(int32_t ballsLeft) {
  // Stores the new count and compares the old one in one go. The initial -1 makes even a first 0
  // count as a change.
  if (std::exchange(_shownBalls, ballsLeft) != ballsLeft)
    _ballsLeft->SetText(ballsLeft == 0 ? "--" : std::to_string(ballsLeft));
}
void BullseyeHUDView::SetScore(int32_t score) {
  if (std::exchange(_shownScore, score) == score) return;
  _score->SetText(std::to_string(score));
  // Finds the first prize that takes more than the score, which relies on the prizes being sorted.
  // With prizes at 10, 20 and 30, a score of 20 leads to the one at 30, and from 30 on the plate
  // is hidden.
  const auto next = std::ranges::upper_bound(_rewardInfos, score, {}, &BullseyeHUDRewardInfo::Score);
  const bool hasNext = next != _rewardInfos.end();
  _nextPrizeGroup->GetObject().SetActive(hasNext);
  if (!hasNext) return;
  _nextPrizeScore->SetText(std::to_string(next->Score));
  _nextPrizeBagImage->sprite = ui::Sprites::Find(next->Icon);
}

void BullseyeHUDView::HideView() {
  ShowHUDElements(false);
  _lockedStatsGroup->SetActive(false);
}
void BullseyeHUDView::IntroStarted() {
  _lockedStatsGroup->SetActive(true);
  _lockedStatsAnimation->Play();
}
void BullseyeHUDView::GameplayStarted() {
  ShowHUDElements(true);
  // The hint is inactive if there was no introduction, as after rejoining. Otherwise it fades out
  // first and is switched off only at the end.
  if (_lockedStatsGroup->IsActiveSelf())
    _lockedStatsAnimation->PlayReverse(0, [group = _lockedStatsGroup] { group->SetActive(false); });
}

// The number shown goes on from earlier matches of the run: round 2 with a start of 10 is shown as
// 12. When the animation ends, its callback hides the panel.
void BullseyeHUDView::DisplayRoundMessage(int32_t round) {
  ui::Localizer::ApplyLocalization(_gameMessage.Get(), _goldenBalls ? "golden_round" : "round",
                                   {round + _roundStart});
  _gameMessageGroup->surface = _goldenBalls ? theme::CardSurface(theme::Tone::Gold) : theme::HudPlate(false);
  _gameMessageGroup->GetObject().SetActive(true);
  _gameMessageAnimation->Play(0, [group = _gameMessageGroup] { group->GetObject().SetActive(false); });
}

void BullseyeHUDView::DisplayEnding(std::string_view message) {
  _gameMessageAnimation->Stop();  // otherwise it would hide this message
  _gameMessage->SetText(std::string(message));
  _gameMessageGroup->surface = theme::HudPlate(false);
  _gameMessageGroup->GetObject().SetActive(true);
  // Plays without a callback, so the panel stays active and IsDisplayingMessage stays true.
  _gameEndAnimation->Play();
}

bool BullseyeHUDView::IsDisplayingMessage() const { return _gameMessageGroup->GetObject().IsActiveSelf(); }

}  // namespace modes
