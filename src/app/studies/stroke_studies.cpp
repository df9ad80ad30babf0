/*
 * Runs parts of the match simulation on tiny worlds and shows what comes out. Each study does its
 * work in Read: it takes the fields, builds contexts with a few entities, runs the systems or the
 * search on them, and passes the results to Tell. The contexts end with Read, so what Update draws
 * is kept in members. Update therefore needs a Read before it; ScoreStudy::Update dereferences
 * _flight, which is null until then. The score marks are scene objects of their own, and stay
 * until the next Read or the destructor clears them.
 */
#include "app/studies/stroke_studies.h"

#include "engine/core/fields.h"
#include "engine/core/format.h"
#include "engine/core/scene_object.h"
#include "engine/render/effects.h"
#include "engine/render/text.h"
#include "match/assembly/factory/match_world.h"
#include "match/model/components/ball_component.h"
#include "match/model/components/bias_component.h"
#include "match/model/components/flight_state_component.h"
#include "match/model/components/gameplay_attributes_component.h"
#include "match/model/components/player_component.h"
#include "match/model/components/rules_component.h"
#include "match/model/components/stroke_contact_component.h"
#include "match/model/components/stroke_info_component.h"
#include "match/model/components/team_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_state_context.h"
#include "match/simulation/config/rules.h"
#include "match/simulation/receive/max_reach_wrapper.h"
#include "match/simulation/receive/player_start_receive_state.h"
#include "match/simulation/receive/receive_candidates.h"
#include "match/simulation/strokes/compute_target_position_system.h"
#include "match/simulation/strokes/create_stroke_info_from_aim_system.h"
#include "presentation/devtools/arc_drawer.h"

namespace app {

// A new member also needs an entry in FIELDS below, or no scene can set it.
struct StrokeTargetFields {
  core::Vector3 strokePoint;
  float yaw = 0, swipeLength = 300, gizmosRadius = 0.25f;
};

struct ScoreFields {
  core::Vector3 start;
  float speed = 0, pitch = 0, yaw = 0, ballPower = 1;
  core::Vector3 receiver;          // on the far half
  std::string preset = "average";  // the receiver's strengths
};

}  // namespace app

FIELDS(app::StrokeTargetFields, {"strokePoint", &R::strokePoint}, {"yaw", &R::yaw},
       {"swipeLength", &R::swipeLength}, {"gizmosRadius", &R::gizmosRadius})
FIELDS(app::ScoreFields, {"start", &R::start}, {"speed", &R::speed}, {"pitch", &R::pitch}, {"yaw", &R::yaw},
       {"ballPower", &R::ballPower}, {"receiver", &R::receiver}, {"preset", &R::preset})

namespace app {

using core::Color;
using core::Vector2;
using core::Vector3;
using match::HalfCourtSide;

void ComputeTargetPositionManualTest::Read(const json::Value& fields) {
  SetGround(fields);
  const auto read = json::Read<StrokeTargetFields>(fields.At("stroke"), json::Strict, "stroke");
  _strokePoint = read.strokePoint;
  _direction = Towards(1, 0, read.yaw);
  _gizmosRadius = read.gizmosRadius;
  // The half is chosen by the sign of z alone, and a stroke point at exactly z = 0 counts as the
  // negative one.
  _inbounds =
      Court().GetRallyInboundsRect(_strokePoint.z > 0 ? HalfCourtSide::Positive : HalfCourtSide::Negative);

  match::RudaraContexts contexts(1);
  contexts.gameState.CreateEntity().AddRules(match::CreatePracticeRules(_content->Court));
  contexts.game.CreateEntity().AddBall(0, 0, Radius);
  match::GameEntity& player = contexts.game.CreateEntity();
  player.AddPlayer(0, {});
  player.AddTeam(match::Team::A);
  player.AddStrokeContact(0, 0, _strokePoint, match::StrokeType::None, {}, false);
  player.AddAim({_direction, read.swipeLength, 0, 0, {}, 0, 0, 0, {}, {}});
  player.isStrokeInputTimeout(true);  // strikes now
  // The player is given no stroke info above, so it has to come from these two systems, run in
  // this order, before the target can be read from it.
  match::CreateStrokeInfoFromAimSystem(contexts).Execute();
  match::ComputeTargetPositionSystem(contexts, _config).Execute();
  _target = player.strokeInfo().TargetPosition;
  Tell("Target", _target);
  // The rectangle lies on the ground, so its second axis is the world's z and the height of the
  // target plays no part.
  Tell("Call", _inbounds.Contains({_target.x, _target.z}) ? "in" : "out");
}

void ComputeTargetPositionManualTest::Update() {
  DrawGround(_inbounds, Color::White);
  devtools::DrawSphere(_strokePoint, 0.1f, Color::White);
  render::DebugLines::Add(_strokePoint, _strokePoint + _direction * 3, {0, 1, 0});
  render::DebugLines::Add({_strokePoint.x, 0, _strokePoint.z}, _target, Color::White);
  devtools::DrawSphere(_target, _gizmosRadius, {1, 0, 0});
}

// The label sits on the same object as the view, so destroying that object removes both.
ScoreStudyView& ScoreStudyView::Create() {
  core::SceneObject& object = core::SceneObject::Create("ScoreMark");
  auto& view = object.Add<ScoreStudyView>();
  auto& label = object.Add<render::TextRenderer>();
  label.size = 0.42f;
  view._label = &label;
  return view;
}

// The second component of a ground position is the world's z. The mark floats 0.2 above the
// ground.
void ScoreStudyView::SetPosition(Vector2 ground) { GetTransform().SetPosition({ground.x, 0.2f, ground.y}); }

void ScoreStudyView::Show(float score, bool arrives) {
  constexpr Color canArrive{0.55f, 1, 0.35f}, dontArrive{1, 0.35f, 0.3f};
  _label->text = core::FormatPositional("{0:0}", {score});
  _label->color = arrives ? canArrive : dontArrive;
}

// The list is emptied before anything is destroyed, so no mark is met twice. A reference whose
// object has already gone tests false and is skipped.
void ScoreStudy::Clear() {
  for (const auto& mark : std::exchange(_marks, {}))
    if (mark) mark->GetObject().Destroy();
}

void ScoreStudy::Read(const json::Value& fields) {
  SetGround(fields);
  const auto read = json::Read<ScoreFields>(fields.At("ball"), json::Strict, "ball");
  const Vector3 velocity = Towards(read.speed, read.pitch, read.yaw);
  const Vector3 restitution = Restitution(read.start, velocity);
  _receiver = read.receiver;
  _flight = std::make_unique<match::NewRudaraBallTrajectory>(Full(read.start, velocity, restitution));

  match::RudaraContexts contexts(1);
  match::GameEntity& ball = contexts.game.CreateEntity();
  const match::BallParameters parameters{.radius = Radius};
  ball.AddFlightState(read.start, velocity, restitution, _constants, read.ballPower, Radius,
                      NetHeight(read.start, velocity), Court().GetVisibleNetBounds(),
                      match::StrokeType::Forehand, parameters,
                      {_content->Parameters.LetRestitution(), _content->Parameters.LetFriction()});
  match::GameEntity& player = contexts.game.CreateEntity();
  player.AddPlayer(1, _receiver);
  player.AddTeam(match::Team::B);
  player.AddBias(80, 5, 50);
  // Apply has to come before the next line: it gives the player the attributes that are read
  // there.
  _content->Presets.Get(read.preset).Apply(player, _content->CharacterCurves, 0);
  const match::GameplayAttributes& attributes = *player.gameplayAttributes().CharacterAttributes;
  const match::PlayerStartReceiveState start{.NominalSpeed = attributes.CharacterSpeed(),
                                             .TimeUnableToMoveToReceive = attributes.ResponseTime(),
                                             .Position = _receiver,
                                             .CharacterAttributes = attributes,
                                             .PlayerCourtSide = HalfCourtSide::Positive};
  // The start state and the area searched both use the positive side, whatever the receiver's z
  // is.
  match::ReceiveCandidates candidates;
  candidates.Find(player, Court().GetRallyWalkArea(HalfCourtSide::Positive), ball.flightState(),
                  start.TimeUnableToMoveToReceive, start, match::ConstantMaxReachWrapper());

  // Marks the best places, but none close to a better one: there are hundreds.
  constexpr float room = 0.9f;
  // These point into the candidates, which must stay alive and unchanged while the list is used.
  std::vector<const match::ScoreData*> best;
  for (const match::ScoreData& score : candidates.Scores()) best.push_back(&score);
  // Pairs compare their first part first, and true is greater than false, so each place reached in
  // time ranks before those reached too late. A score of 40 with 0.1 s to spare comes before a
  // score of 90 that is 0.2 s late. A surplus of exactly 0 is in time, and equal places keep the
  // order in which they were found.
  std::ranges::stable_sort(best, std::ranges::greater(), [](const match::ScoreData* score) {
    return std::pair(score->TimeSurplus >= 0, score->Score);
  });
  std::vector<Vector3> marked;
  Clear();
  for (const match::ScoreData* score : best) {
    const Vector3 at = score->CharacterReceivePosition;
    // Only marked places push others out. With places at 0, 0.5 and 1.0 on a line, ranked in that
    // order, 0 is marked, 0.5 is dropped as closer than 0.9, and 1.0 is marked because 0.5 never
    // was.
    if (std::ranges::any_of(marked, [at](Vector3 other) { return Distance(at, other) < room; })) continue;
    marked.push_back(at);
    ScoreStudyView& mark = ScoreStudyView::Create();
    mark.SetPosition({at.x, at.z});
    score->TimeSurplus >= 0 ? mark.SetScoreArriving(score->Score) : mark.SetScoreNotArriving(score->Score);
    _marks.push_back(&mark);
  }
  // If no place is reached in time, this is the best of the late ones and the seconds to spare are
  // negative. Without candidates, zeros are listed.
  const match::ScoreData* const chosen = best.empty() ? nullptr : best.front();
  Tell("Best score", chosen ? chosen->Score : 0);
  Tell("From", chosen ? chosen->CharacterReceivePosition : Vector3());
  Tell("Seconds to spare", chosen ? chosen->TimeSurplus : 0);
}

void ScoreStudy::Update() {
  Draw(*_flight, 2, {1, 0.92156863f, 0.015686275f});
  devtools::DrawSphere(_receiver, 0.3f, Color::White);
}

}  // namespace app
