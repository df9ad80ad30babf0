/*
 * Turns match data into the rich text of the debug HUD. The functions keep no state between calls,
 * apart from a constant table of moves, and return an empty string where a player has nothing to
 * show, which AppendString then drops without a blank line. Attributes go through AttributeLine,
 * which compares a player's base values with his current ones. Signature moves with a plain layout
 * are rows in Moves; three others have their own branches in GetSignatureMoveText.
 */
#include "presentation/devtools/debug_hud_texts.h"

#include "engine/core/format.h"
#include "engine/core/text.h"
#include "match/model/components/ball_adjusted_score_component.h"
#include "match/model/components/ball_score_component.h"
#include "match/model/components/boss_mode_giant_component.h"
#include "match/model/components/cant_keep_up_component.h"
#include "match/model/components/cant_touch_this_component.h"
#include "match/model/components/character_random_buff_skill_component.h"
#include "match/model/components/character_starting_strokes_skill_component.h"
#include "match/model/components/edge_striker_component.h"
#include "match/model/components/flight_state_component.h"
#include "match/model/components/gameplay_attributes_component.h"
#include "match/model/components/power_buff_component.h"
#include "match/model/components/random_polar_input_type_component.h"
#include "match/model/components/signature_move_trigger_component.h"
#include "match/model/components/smash360_component.h"
#include "match/model/components/steady_hand_component.h"
#include "match/model/components/stroke_contact_component.h"
#include "match/model/components/the_bastion_component.h"
#include "match/model/components/the_clutch_performer_component.h"
#include "match/model/components/the_magician_component.h"
#include "match/model/components/the_pioneer_component.h"
#include "match/model/components/the_rockstar_component.h"
#include "match/model/components/the_tiger_component.h"
#include "match/model/components/underarm_serve_component.h"
#include "match/model/game_entity.h"
#include "match/simulation/config/gameplay_attributes.h"
#include "match/simulation/config/gameplay_remote_config.h"

namespace devtools {

using core::FormatPositional;
using match::GameEntity;
using match::GameplayAttributes;
using match::StrokeAttributes;

namespace {

// The names up to Spe stand for attributes and are handled by AttributeLine. CountOfMost and
// CountPercent mean something to MoveLine only; AttributeLine answers them with an empty string.
enum class Line : uint8_t { For, Bac, Ser, Vol, Agi, Spe, Count, CountOfMost, CountPercent };
using enum Line;

// Green marks a triggered move or an active skill, red the opposite.
constexpr const char *Green = "#11FF11", *Red = "#FF1111";

// Writes the sign even for gains, so 12 becomes "+12" and -7 becomes "-7". The sign is put in by
// hand, hence the absolute value behind it.
std::string GetParcela(float value) {
  return FormatPositional("{0}{1:0.}", {value < 0 ? "-" : "+", std::abs(value)});
}

// 24 of 60 gives 40. A whole of 0 gives 0 instead of a division by zero.
float Percent(float part, float whole) { return whole == 0 ? 0 : part * 100 / whole; }

// Compares the finished texts, not the numbers, so a difference too small for the format counts as
// unchanged. Changed values appear as base -> current in two colours; unchanged ones appear once
// in white or, with omitUnchanged, not at all.
std::string Change(const char* name, const std::string& base, const std::string& current,
                   bool omitUnchanged) {
  if (base != current)
    return FormatPositional("<b>{0}</b>:<color=#FFCC99>{1}</color> -> <color=#99CCFF>{2}</color>",
                            {name, base, current});
  return omitUnchanged ? "" : FormatPositional("<b>{0}</b>:<color=#FFFFFF>{1}</color>", {name, base});
}

// Both strokes are written with three decimals before they are compared: a power of 0.5001 against
// 0.5002 reads 0.500 twice and counts as unchanged.
std::string Change(const char* name, const StrokeAttributes& base, const StrokeAttributes& current,
                   bool omitUnchanged) {
  const auto text = [](const StrokeAttributes& stroke) {
    return FormatPositional("Pwr:{0:F3} Acc:{1:F3}", {stroke.Power, stroke.Accuracy});
  };
  return Change(name, text(base), text(current), omitUnchanged);
}

// Gives one attribute as base and current value, or nothing for a player without
// GameplayAttributes. Both sides come from the same CharacterAttributes: the base mostly from its
// PhysicsAttributes, but for agility from BaseAgility.
std::string AttributeLine(Line line, const GameEntity& player, bool omitUnchanged = false) {
  if (!player.hasGameplayAttributes()) return {};
  const GameplayAttributes& now = *player.gameplayAttributes().CharacterAttributes;
  const match::PhysicsAttributes& base = now.PhysicsAttributes();
  const auto number = [](float value) { return core::FormatNumber(value); };
  switch (line) {
    case For: return Change("For", base.ForehandAttributes, now.ForehandAttributes(), omitUnchanged);
    case Bac: return Change("Bac", base.BackhandAttributes, now.BackhandAttributes(), omitUnchanged);
    case Ser: return Change("Ser", base.ServeAttributes, now.ServeAttributes(), omitUnchanged);
    case Vol: return Change("Vol", base.VolleyAttributes, now.VolleyAttributes(), omitUnchanged);
    case Agi: return Change("Agi", number(now.BaseAgility()), number(now.CurrentAgility()), omitUnchanged);
    case Spe: return Change("Spe", number(base.CharacterSpeed), number(now.CharacterSpeed()), omitUnchanged);
    default: return {};
  }
}

// Each line brings its own line break in front, so the result can be put straight behind a title.
// Empty lines are skipped together with their break.
std::string AttributeLines(std::initializer_list<Line> lines, const GameEntity& player, bool omitUnchanged) {
  std::string text;
  for (const Line line : lines)
    if (const std::string words = AttributeLine(line, player, omitUnchanged); !words.empty())
      text += '\n' + words;
  return text;
}

// The local player is "You" whatever the caller passes; the second argument names the others.
std::string Header(const GameEntity& player, const char* opponent = "Opponent") {
  return FormatPositional("[<b>{0}</b>]", {player.isLocalPlayer() ? "You" : opponent});
}

// A signature move whose text consists of the lines that moves have in common.
struct Move {
  // A pointer to one of GameEntity's has methods, so that one search can test a player for the
  // whole table.
  bool (GameEntity::*IsOn)() const;
  const char* Label;
  std::vector<Line> Lines;
  // Must be set if Lines contains CountOfMost, because MoveLine calls it without a check. Other
  // moves leave it null.
  float (*Most)(const GameEntity&) = nullptr;  // the highest count possible
};

// Built on the first call and shared afterwards. The order matters: GetSignatureMoveText shows the
// first row whose component the player has. A new move with a plain layout needs just a row here.
const std::vector<Move>& Moves() {
  using E = GameEntity;
  static const std::vector<Move> moves{
      {&E::hasStrongArm, "StgArm", {For, Bac}},
      {&E::hasFlyingThroughTheField, "FlTF", {For, Bac}},
      {&E::hasCantKeepUp,
       "CntKpUp",
       {For, Bac, Vol, CountOfMost},
       [](const E& player) { return player.cantKeepUp().MaxStack; }},
      {&E::hasCantTouchThis,
       "CntThTs",
       {Vol, CountOfMost, Agi},
       [](const E& player) { return player.cantTouchThis().MaxStack; }},
      {&E::hasBackOnMyFeet, "BkOnMyFt", {Agi}},
      {&E::hasPutOnAShow, "PtOAShow", {Agi, Vol}},
      {&E::hasOneHitOnePoint, "OHOP", {Ser, Vol}},
      {&E::hasHotshot, "HtSt", {For, Bac, Ser, Vol}},
      {&E::hasRelentless, "Rlts", {For, Agi}},
      {&E::hasResilient, "Rslt", {For, Bac}},
      {&E::hasUnstoppable, "Ustbl", {For, Bac}},
      {&E::hasFocused, "Fcsd", {For, Bac, Ser, Vol}},
      {&E::hasGoldenBoy, "GldB", {For, Bac, Agi, CountPercent}},
      {&E::hasSniper, "Snpr", {For, Bac}},
      {&E::hasNetRusher, "NetR", {Vol, Agi}},
      {&E::hasEdgeStriker,
       "EdgStr",
       {For, Bac, CountOfMost},
       [](const E& player) { return player.edgeStriker().MaxStack; }},
      {&E::hasTheClutchPerformer,
       "CluPer",
       {For, Spe, CountOfMost},
       [](const E& player) { return float(player.theClutchPerformer().NumberOfStrokesActive); }},
      {&E::hasThePioneer,
       "Pionr",
       {For, CountOfMost},
       [](const E& player) { return float(player.thePioneer().NumberOfStrokesActive); }},
      {&E::hasSteadyHand,
       "StdHnd",
       {For, Bac, CountOfMost},
       [](const E& player) { return float(player.steadyHand().NumberOfStrokesActive); }},
      {&E::hasAdaptable, "Adapt", {For, Bac, Vol}},
      {&E::hasTheGladiator, "Glad", {For}},
      {&E::hasTheMagician,
       "Magn",
       {For, Spe, CountOfMost},
       [](const E& player) { return float(player.theMagician().NumberOfStrokesActive); }},
      {&E::hasTheBastion,
       "Bastn",
       {Spe, CountOfMost},
       [](const E& player) { return float(player.theBastion().MaxStack); }},
      {&E::hasTheRockstar,
       "Rockst",
       {Bac, CountOfMost},
       [](const E& player) { return player.theRockstar().MaxStack; }},
  };
  return moves;
}

// Adds the count lines to what AttributeLine knows. A trigger count of 2 with a maximum of 5 reads
// "2/5".
std::string MoveLine(Line line, const Move& move, const GameEntity& player) {
  const bool counts = player.hasSignatureMoveTrigger();
  // The count is rounded to a whole number, and a player without a trigger component shows 0
  // instead of losing the line.
  const auto count = int32_t(counts ? std::nearbyint(player.signatureMoveTrigger().TriggerCount) : 0);
  if (line == CountOfMost) return FormatPositional("{0}/{1}", {count, move.Most(player)});
  if (line == CountPercent) return FormatPositional("{0}%", {count});
  return AttributeLine(line, player);
}

// Says whether the ball suits the player's Smash360, testing in order of what rules it out.
// Contact comes first because the forehand test reads it; serves and backhands are out whatever
// their score. With a minimum of 60, a forehand at 59 reads "no" and one at 60 "EASY". The player
// must have Smash360.
std::string Verdict(const GameEntity& player, const GameEntity& ball, int32_t score) {
  if (!ball.hasStrokeContact()) return "<color=#AAAAAA>pending</color>";
  const bool isService = ball.hasFlightState() && IsService(ball.flightState().StrokeType());
  // Any one of three signs is enough for a serve: the stroke type of the flight, Serving on the
  // ball or Server on the player.
  if (isService || ball.hasServing() || player.hasServer()) return "<color=#FFAA11>serve</color>";
  if (!IsForehand(ball.strokeContact().StrokeType)) return "<color=#FF1111>backhand</color>";
  return score < player.smash360().MinBallScoreToActivate ? "<color=#FF1111>no</color>"
                                                          : "<color=#11FF11>EASY</color>";
}

std::string GetSmash360BallText(const GameEntity& player, const GameEntity* ball) {
  if (!ball) return "Ball: none";
  const match::BallScoreComponent& scores = ball->ballScore();
  const match::Smash360Component& move = player.smash360();
  // The move decides whether a score buff counts. The same score goes into the fraction and into
  // Verdict, so the two agree.
  const int32_t score = move.MinBallScoreIgnoresScoreBuff ? scores.ScoreOriginal : scores.Score;
  return FormatPositional(
      "Ball {0}/{1} {2}\n  spd {3}  dist {4}  hgt {5}  hcp {6}",
      {score, move.MinBallScoreToActivate, Verdict(player, *ball, score), scores.ScoreSpeed,
       scores.ScoreDistance, scores.ScoreHeight, scores.ScoreHandicapTime});
}

// Turns a factor into a change in percent: 1.25 gives 25, and 1 gives 0.
float Gain(float factor) { return (factor - 1) * 100; }

}  // namespace

// Puts the first text above the second. The line break appears only between two texts that aren't
// empty: "a" and "b" give two lines, "" and "b" give just "b".
std::string AppendString(const std::string& appendee, const std::string& old) {
  if (appendee.empty() || old.empty()) return appendee + old;
  return appendee + '\n' + old;
}

std::string GetRemoteConfigText(const match::GameplayRemoteConfig& config) {
  return FormatPositional(
      "MaxTTL: {0}, General Latency Tolerance: {1}, Receive Tolerance: {2}, Stroke Time Tolerance: {3}, Min "
      "Stroke Time: {4} ",
      {config.MaxTTL, config.GeneralLatencyTolerance, config.ReceiveLatencyTolerance,
       config.StrokeTimeTolerance, config.MinStrokeTime});
}

// Expects milliseconds and percent; the caller has already converted both.
std::string GetSwipeText(float milliseconds, float normalizedSpeedPercent) {
  return FormatPositional("Swipe Time: {0:0.00}ms   &   Norm Speed: {1:0}%",
                          {milliseconds, normalizedSpeedPercent});
}

// The total is the ball's score plus the three adjustments, and each percentage is a share of that
// total. A score of 50 with +10, -5 and +5 makes 60, so the angle's 10 shows as 17%. Negative
// adjustments give negative shares.
std::string GetAdjustedScore(const match::BallScoreComponent& score,
                             const match::BallAdjustedScoreComponent& adjusted) {
  const float angle = adjusted.BallAngleScore, input = adjusted.InputPositionScore,
              power = adjusted.StrokePowerScore, total = float(score.Score) + angle + input + power;
  // The placeholders follow the order of the values, not of the text: 0 to 3 are the scores, 4 to
  // 6 their percentages.
  return FormatPositional(
      "adjusted score {0:0.}   angle: {1} ({4:0.}%)   input: {2} ({5:0.}%)   power: {3} ({6:0.}%)",
      {total, GetParcela(angle), GetParcela(input), GetParcela(power), Percent(angle, total),
       Percent(input, total), Percent(power, total)});
}

// Unlike the adjusted score, the percentages here are measured against a fixed maximum for each
// part, not against the total: a distance of 30 out of 40 and a speed of 45 out of 60 both show
// 75%.
std::string GetBallScore(const match::BallScoreComponent& score) {
  constexpr float mostForDistance = 40, mostForSpeed = 60;
  const auto distance = float(score.ScoreDistance), speed = float(score.ScoreSpeed);
  return FormatPositional(
      "score {0:0.}   h: {1:0.}   dist.: {2} ({4:0.}%)   speed: {3} ({5:0.}%)   handicap: {6:0.}",
      {score.Score, score.ScoreHeight, GetParcela(distance), GetParcela(speed),
       Percent(distance, mostForDistance), Percent(speed, mostForSpeed), score.ScoreHandicapTime});
}

std::string GetStrokeError(const match::RandomPolarInputTypeComponent& lastStroke) {
  return FormatPositional(
      "error {0:0.000}   rand: {1:0.000}   c: {2:0.000}   angle: {3:0.}",
      {lastStroke.RadialError, lastStroke.Rand, lastStroke.C, lastStroke.SignedAngleFromForwardDirection});
}

// Describes one move for a player, the first found: TheTiger, then Smash360 and UnderarmServe,
// then the rows of Moves. The incoming ball matters to Smash360 alone and may be null.
std::string GetSignatureMoveText(const GameEntity& player, const GameEntity* incoming) {
  const bool isTriggered =
      player.hasSignatureMoveTrigger() && player.signatureMoveTrigger().SignatureMoveTriggered;
  const std::string header = Header(player), color = isTriggered ? Green : Red;
  // Shows the gain on a critical stroke, so a multiplier of 1.5 reads +50%. A PowerBuff is added
  // as a separate figure, not worked into the first.
  if (player.hasTheTiger()) {
    std::string text = FormatPositional("{0} <b><color={1}>Tigr</color></b>\nCritical: +{2}% power",
                                        {header, color, Gain(player.theTiger().CriticalMultiplier)});
    if (player.hasPowerBuff())
      text += FormatPositional(" (+ {0}% from string)", {Gain(player.powerBuff().Value)});
    return text;
  }
  // Serves the moves that activate by chance. The parameter is generic because their components
  // are different types; it needs ChanceActivate, where 0.25 reads 25%, and CriticalMultiplier.
  const auto byChance = [&](const char* label, const auto& move, const std::string& line) {
    return FormatPositional(
        "{0} <b><color={1}>{2}</color> (chance: {3}%)</b>\nCritical: +{4}%\n{5}",
        {header, color, label, move.ChanceActivate * 100, Gain(move.CriticalMultiplier), line});
  };
  if (player.hasSmash360())
    return byChance("Sm360", player.smash360(), GetSmash360BallText(player, incoming));
  if (player.hasUnderarmServe())
    return byChance("UndrArm", player.underarmServe(), AttributeLine(Ser, player));

  // Calls each row's has method on the player through the member pointer and stops at the first
  // that says yes.
  const auto move = std::ranges::find_if(Moves(), [&](const Move& any) { return (player.*any.IsOn)(); });
  if (move == Moves().end()) return {};
  std::string text = FormatPositional("{0} <b><color={1}>{2}</color></b>", {header, color, move->Label});
  // Unlike in AttributeLines, the line break is added even if the line is empty, as attribute
  // lines are for a player without GameplayAttributes.
  for (const Line line : move->Lines) text += '\n' + MoveLine(line, *move, player);
  return text;
}

// Shows a title with the skill's state and the attributes it concerns. Starting strokes are tested
// first, so a player with both skills gets that text.
std::string GetCharacterSkillText(const GameEntity& player) {
  const auto title = [&](bool isActive) {
    return FormatPositional("{0} <b><color={1}>{2}</color></b>",
                            {Header(player), isActive ? Green : Red, isActive ? "Active" : "Inactive"});
  };
  // Lists both strokes even when unchanged, so the base values can be read before the skill
  // triggers.
  if (player.hasCharacterStartingStrokesSkill())
    return title(player.characterStartingStrokesSkill().triggered) +
           AttributeLines({For, Ser}, player, false);
  // Nothing appears until a buff has been selected, so the title can say Active outright.
  // Unchanged attributes are left out, which leaves those that differ from their base.
  if (player.hasCharacterRandomBuffSkill() && player.characterRandomBuffSkill().selectedRandomBuffStats)
    return title(true) + AttributeLines({For, Bac, Ser, Vol, Agi}, player, true);
  return {};
}

// Covers every player with GameplayAttributes, not just a giant. A giant who isn't the local
// player is named as such, and his targets are counted: 3 hit of 4 reads 75%, and an empty list
// reads 0%.
std::string GetBossStatsText(const GameEntity& player) {
  if (!player.hasGameplayAttributes()) return {};
  std::string text = Header(player, player.hasBossModeGiant() ? "Giant" : "Opponent");
  if (player.hasBossModeGiant()) {
    const match::BossModeGiantComponent& giant = player.bossModeGiant();
    text += FormatPositional(" <b>Targets {0}/{1}</b> ({2:0}%)",
                             {giant.TargetsHit, giant.Targets.size(),
                              Percent(float(giant.TargetsHit), float(giant.Targets.size()))});
  }
  return text + AttributeLines({For, Bac, Ser, Vol, Agi}, player, false);
}

}  // namespace devtools
