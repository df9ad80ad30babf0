#include "app/studies/ball_study.h"
#include "app/studies/camera_study.h"
#include "app/studies/stroke_studies.h"
#include "app/studies/swipe_study.h"
#include "engine/core/fields.h"
#include "engine/core/time.h"
#include "engine/input/input.h"
#include "engine/render/effects.h"
#include "match/simulation/config/gameplay_remote_config.h"
#include "match/simulation/config/official_review.h"
#include "match/simulation/net_projection/net_projection.h"
#include "match/simulation/trajectory/cross_net_finder.h"
#include "match/simulation/trajectory/new_rudara_ball_trajectory.h"
#include "presentation/devtools/arc_drawer.h"

namespace app {

using core::Color;
using core::Quaternion;
using core::Vector2;
using core::Vector3;
using devtools::DrawCircle;
using devtools::DrawSphere;
using match::GameplayContent;
using render::DebugLines;

namespace {

constexpr Color kRed{1, 0, 0}, kGreen{0, 1, 0}, kBlue{0, 0, 1}, kCyan{0, 1, 1}, kMagenta{1, 0, 1},
    kYellow{1, 0.92156863f, 0.015686275f}, kWhite{1, 1, 1}, kBlack{0, 0, 0};
}  // namespace

struct TrajectoryFields {
  Vector3 start;
  float speed = 0, pitch = 0, yaw = 0;
  std::optional<Vector3> restitution;  // by default, the ground's
  float radius = BallStudy::Radius, ballPower = 1;
  std::optional<float> terminalVelocityMagnitude;  // by default, the ground's
  float terminalVelocityAngle = 0;
};

struct NetCollisionFields {
  Vector3 start;
  float speed = 0, pitch = 0, yaw = 0, radius = BallStudy::Radius, ballMass = 1, ballPower = 1,
        restitution = 1, friction = 1;
};

// What the study draws besides the stroke itself. Velocity: flights of equal duration over points along the
// net's top. TimeToLand: flights that just clear the net, to the places where they land. Fake: the part of
// the error circle that the net blocks, as in matches.
ENUM(NetProjectionType, int32_t, Velocity, TimeToLand, Fake)

struct NetPositionFields {
  NetProjectionType projectionType = NetProjectionType::Fake;
  Vector3 start, target, randomTarget;
  float speed = 0, pitch = 0, yaw = 0;  // a flight that ignores the net; for Velocity, also the stroke
  float errorRadius = 1, normalizedSwipeSpeed = 0.5f;
  int32_t samples = match::NetProjection::Samples;
  bool flipInbounds = false;
};

struct GaussianErrorFields {
  Vector3 initialPosition, targetPosition;
  float timeToLand = 1, ballScore = 50, ballPower = 1;
  int32_t bufferSize = 10;
};

struct InboundsEllipseFields {
  Vector3 position;
  float heading = 0;
  match::HalfCourtSide verticalSide{};
  match::CourtSide horizontalSide{};
  bool isService = false;
};

struct TimeWarpFields {
  bool runs = true;
  float time = 0, strokeTime = 1, tolerance = 0.3f, latency = 0.1f, receiveDelay = 0.4f, strokeDelay = 0.2f,
        freezeTime = 0.3f;
  Vector3 initialPosition, initialVelocity;
};

}  // namespace app

FIELDS(app::TrajectoryFields, {"start", &R::start}, {"speed", &R::speed}, {"pitch", &R::pitch},
       {"yaw", &R::yaw}, {"restitution", &R::restitution}, {"radius", &R::radius},
       {"ballPower", &R::ballPower}, {"terminalVelocityMagnitude", &R::terminalVelocityMagnitude},
       {"terminalVelocityAngle", &R::terminalVelocityAngle})
FIELDS(app::NetCollisionFields, {"start", &R::start}, {"speed", &R::speed}, {"pitch", &R::pitch},
       {"yaw", &R::yaw}, {"radius", &R::radius}, {"ballMass", &R::ballMass}, {"ballPower", &R::ballPower},
       {"restitution", &R::restitution}, {"friction", &R::friction})
FIELDS(app::NetPositionFields, {"projectionType", &R::projectionType}, {"start", &R::start},
       {"speed", &R::speed}, {"pitch", &R::pitch}, {"yaw", &R::yaw}, {"target", &R::target},
       {"randomTarget", &R::randomTarget}, {"errorRadius", &R::errorRadius},
       {"normalizedSwipeSpeed", &R::normalizedSwipeSpeed}, {"samples", &R::samples},
       {"flipInbounds", &R::flipInbounds})
FIELDS(app::GaussianErrorFields, {"initialPosition", &R::initialPosition},
       {"targetPosition", &R::targetPosition}, {"timeToLand", &R::timeToLand}, {"ballScore", &R::ballScore},
       {"ballPower", &R::ballPower}, {"bufferSize", &R::bufferSize})
FIELDS(app::InboundsEllipseFields, {"position", &R::position}, {"heading", &R::heading},
       {"verticalSide", &R::verticalSide}, {"horizontalSide", &R::horizontalSide},
       {"isService", &R::isService})
FIELDS(app::TimeWarpFields, {"runs", &R::runs}, {"time", &R::time}, {"strokeTime", &R::strokeTime},
       {"tolerance", &R::tolerance}, {"latency", &R::latency}, {"receiveDelay", &R::receiveDelay},
       {"strokeDelay", &R::strokeDelay}, {"freezeTime", &R::freezeTime},
       {"initialPosition", &R::initialPosition}, {"initialVelocity", &R::initialVelocity})

namespace app {

namespace {

// A ball's flight from its launch. The key S launches a ball.
class TrajectoryStudy final : public BallStudy {
 public:
  using BallStudy::BallStudy;

  void Read(const json::Value& fields) override {
    SetGround(fields);
    _fields = json::Read<TrajectoryFields>(fields.At("ball"), json::Strict, "ball");
    if (_fields.terminalVelocityMagnitude || _fields.terminalVelocityAngle != 0) {
      constexpr float least = 0.1f;
      const float fall = std::max(
          _fields.terminalVelocityMagnitude.value_or(_constants->TerminalVelocity.Magnitude()), least);
      _constants->TerminalVelocity =
          Quaternion::AngleAxis(_fields.terminalVelocityAngle, Vector3::Forward) * Vector3{0, -fall, 0};
      if (_constants->TerminalVelocity.y >= 0) _constants->TerminalVelocity.y = -least;
    }
    const Vector3 velocity = Towards(_fields.speed, _fields.pitch, _fields.yaw);
    const Vector3 restitution = _fields.restitution.value_or(Restitution(_fields.start, velocity));
    _flight = std::make_unique<match::NewRudaraBallTrajectory>(
        Full(_fields.start, velocity, restitution, {.radius = _fields.radius}));
    Tell("Crosses the net after", _flight->CrossNetTime());
    for (int bounce = 1; bounce <= 4; ++bounce)
      Tell("Bounce " + std::to_string(bounce), _flight->TimeTillNthBounce(bounce));
  }

  void Update() override {
    Draw(*_flight, 2, kYellow, _fields.ballPower);
    if (input::Input::WasPressed(input::Key::S)) _startedAt = core::Time::Now();
    const float time = float(core::Time::Now() - _startedAt) * _fields.ballPower;
    if (_startedAt < 0 || time > _flight->TimeTillNthBounce(2)) return;
    const match::BallMotion ball = _flight->PositionAndVelocityAtTime(time);
    DrawSphere(ball.position, 0.1f, kWhite);
    Tell("Time", time);
    Tell("Position", ball.position);
    Tell("Velocity", ball.velocity);
  }

 private:
  TrajectoryFields _fields;
  std::unique_ptr<match::NewRudaraBallTrajectory> _flight;
  double _startedAt = -1;
};

// How a ball bounces off the net, and the forces on it.
class NetCollisionTest final : public BallStudy {
 public:
  using BallStudy::BallStudy;

  void Read(const json::Value& fields) override {
    SetGround(fields);
    _fields = json::Read<NetCollisionFields>(fields.At("ball"), json::Strict, "ball");
  }

  void Update() override {
    const Vector3 velocity = Towards(_fields.speed, _fields.pitch, _fields.yaw);
    const match::BallParameters ball{.radius = _fields.radius, .mass = _fields.ballMass};
    const match::LetCollisionParameters net{_fields.restitution, _fields.friction};
    const auto full = Full(_fields.start, velocity, {0.7f, 0.9f, 0.7f}, ball, net);
    Draw(full, 2, kYellow, _fields.ballPower);
    const bool isMet = std::isfinite(full.CrossNetTime()) && !full.ClearsNet();
    Tell("Meets the net", isMet ? "yes" : "no");
    if (!isMet) return;
    const match::RealisticLetMath let(NetHeight(_fields.start, velocity), ball, net,
                                      Plain(_fields.start, velocity, {0.7f, 0.8f, 0.7f}),
                                      full.CrossNetTime());
    const match::NetHit& hit = let.GetCollision();
    const Vector3 outgoing =
        let.WillLet() ? let.GetLetLaunchVelocity() : let.GetReflectedBallLaunchVelocity();
    Tell("Let", let.WillLet() ? "yes" : "no");
    Tell("Contact", hit.point);
    Tell("Incoming", let.GetIncomingVelocity());
    Tell("Outgoing", outgoing);
    Tell("Reaction", let.GetReactiveVelocityComponent());
    Tell("Friction", let.GetReactiveFrictionVelocityComponent());
    DrawSphere(hit.point, _fields.radius, kWhite);
    const auto arrow = [&](Vector3 way, Color color) { DebugLines::Add(hit.point, hit.point + way, color); };
    arrow(let.GetIncomingVelocity(), kMagenta);
    arrow(outgoing, kMagenta);
    arrow(-full.VelocityAtTime(full.CrossNetTime()).Normalized(), kGreen);
    arrow(let.GetReactiveVelocityComponent(), kBlue);
    arrow(hit.normal, kRed);
    arrow(let.GetReactiveFrictionVelocityComponent(), kCyan);
    arrow(let.GetTangentVector(), kBlack);
  }

 private:
  NetCollisionFields _fields;
};

// Shows which part of a stroke's error circle the ball can't reach because of the net.
class NetPositionTest final : public BallStudy {
 public:
  using BallStudy::BallStudy;

  void Read(const json::Value& fields) override {
    SetGround(fields);
    _fields = json::Read<NetPositionFields>(fields.At("stroke"), json::Strict, "stroke");
    _fields.target.y = 0;
    constexpr float fastest = 50;  // metres a second
    const float most = _constants->MaxTimeToLand,
                net = (1 + BallStudy::Radius) * NetHeight(_fields.start, Way());
    const float least =
        std::max(Math().CalculateMinTimeToLandToReachTarget(*_constants, _fields.start, _fields.target, net,
                                                            BallStudy::Radius, most),
                 Way().Magnitude() / fastest);
    _timeToLand = core::Lerp(least, most, core::Clamp01(1 - _fields.normalizedSwipeSpeed));
    _inbounds = Court().GetRallyInboundsRect(_fields.flipInbounds ? match::HalfCourtSide::Positive
                                                                  : match::HalfCourtSide::Negative);
    const match::NetProjection projection(_fields.start, _fields.target, _inbounds, _timeToLand, *_constants,
                                          Court(), std::max(2, _fields.samples));
    _outline = projection.Outline();
    _lost = projection.NetArea(_fields.errorRadius);
    const float valid = projection.ValidArea(_fields.errorRadius).Size();
    Tell("Least time to land", least);
    Tell("Time to land", _timeToLand);
    Tell("Valid area", valid);
    Tell("Lost to the net", _lost.Size());
    Tell("Share", valid > 0 ? _lost.Size() / valid : 0);
  }

  void Update() override {
    DrawGround(_inbounds, kWhite);
    const bool isByVelocity = _fields.projectionType == NetProjectionType::Velocity;
    if (isByVelocity)
      DrawFlightsOverNet();
    else
      DrawProjection();
    const Vector3 free = Towards(_fields.speed, _fields.pitch, _fields.yaw);
    const Vector3 launch = isByVelocity ? free : LaunchTo(_fields.start, _fields.target, _timeToLand);
    Draw(Plain(_fields.start, free, Restitution(_fields.start, launch)), 1, kGreen);
    for (const auto& [velocity, color] :
         {std::pair(launch, kYellow), {LaunchTo(_fields.start, _fields.randomTarget, _timeToLand), kMagenta}})
      Draw(Full(_fields.start, velocity, Restitution(_fields.start, velocity)), 2, color);
  }

 private:
  void DrawOne(Vector3 velocity) const {
    Draw(Plain(_fields.start, velocity, Restitution(_fields.start, velocity)), 1, kCyan);
  }

  void DrawFlightsOverNet() const {
    constexpr float beside = 3;  // metres
    const float from = Court().GetNetDeucePoint().x + beside, to = Court().GetNetAdPoint().x - beside;
    const int32_t count = std::max(2, _fields.samples);
    for (int32_t i = 0; i < count; ++i) {
      const float x = core::Lerp(from, to, float(i) / float(count - 1));
      DrawOne(LaunchTo(_fields.start, {x, Court().GetExpandedNetHeight(x) + Radius, 0}, _timeToLand));
    }
  }

  void DrawProjection() const {
    DrawCircle(_fields.target, _fields.errorRadius, Quaternion::AngleAxis(90, Vector3::Right), kYellow);
    const auto place = [&](Vector2 point) { return _fields.target + Vector3{point.x, 0.01f, point.y}; };
    for (size_t i = 0; i < _outline.size(); ++i)
      DebugLines::Add(place(_outline[i]), place(_outline[(i + 1) % _outline.size()]), kCyan);
    if (_fields.projectionType == NetProjectionType::TimeToLand) {
      for (const Vector2 point : _outline)
        DrawOne(LaunchTo(_fields.start, _fields.target + Vector3{point.x, 0, point.y}, _timeToLand));
      return;
    }
    for (const auto& triangle : _lost.Triangles())
      for (size_t i = 0; i < 3; ++i) DebugLines::Add(place(triangle[i]), place(triangle[(i + 1) % 3]), kRed);
  }

  Vector3 Way() const { return _fields.target - _fields.start; }

  NetPositionFields _fields;
  float _timeToLand = 0;
  core::Rect _inbounds;
  match::GroundArea::Contour _outline;
  match::GroundArea _lost;
};

void DrawMark(const match::official_review::BallEllipse& mark, Color color) {
  constexpr int points = 24;
  const Vector2 side{mark.Alignment.y, -mark.Alignment.x};
  const auto at = [&](int i) {
    const float angle = float(i) * 2 * core::kPi / points;
    const Vector2 p =
        mark.Position + side * (mark.P * std::cos(angle)) + mark.Alignment * (mark.Q * std::sin(angle));
    return Vector3{p.x, 0.01f, p.y};
  };
  for (int i = 0; i < points; ++i) DebugLines::Add(at(i), at(i + 1), color);
}

// Where strokes at one target land. The last marks stay visible.
class GaussianErrorTest final : public BallStudy {
 public:
  using BallStudy::BallStudy;

  void Read(const json::Value& fields) override {
    SetGround(fields);
    _fields = json::Read<GaussianErrorFields>(fields.At("stroke"), json::Strict, "stroke");
    const Vector3 launch = LaunchTo(_fields.initialPosition, _fields.targetPosition, _fields.timeToLand);
    _flight = std::make_unique<match::NewRudaraBallTrajectory>(
        Full(_fields.initialPosition, launch, Restitution(_fields.initialPosition, launch)));
    const match::BallMotion bounce = _flight->PositionAndVelocityAtBounce(1);
    _marks.push_back(match::official_review::BallEllipse::FromBounce(bounce.position, bounce.velocity));
    while (_marks.size() > size_t(std::max(1, _fields.bufferSize))) _marks.pop_front();
    _error = _content->Parameters.RadialErrorByScore(_fields.ballScore);
    Tell("Error at this score", _error);
    Tell("Lands at", bounce.position);
  }

  void Update() override {
    Draw(*_flight, 2, kYellow, _fields.ballPower);
    DrawCircle(_fields.targetPosition, _error, Quaternion::AngleAxis(90, Vector3::Right), kGreen);
    for (const auto& mark : _marks) DrawMark(mark, kWhite);
  }

 private:
  GaussianErrorFields _fields;
  std::unique_ptr<match::NewRudaraBallTrajectory> _flight;
  std::deque<match::official_review::BallEllipse> _marks;
  float _error = 0;
};

// Shows whether a ball's mark on the ground counts as in or out.
class InboundsEllipseTest final : public BallStudy {
 public:
  using BallStudy::BallStudy;

  void Read(const json::Value& fields) override {
    const auto read = json::Read<InboundsEllipseFields>(fields.At("ball"), json::Strict, "ball");
    const Vector3 way = Towards(1, 0, read.heading);
    _mark = {.Alignment = {way.x, way.z}, .Position = {read.position.x, read.position.z}};
    _inbounds = read.isService ? Court().GetServiceInboundsRect(read.horizontalSide, read.verticalSide)
                               : Court().GetRallyInboundsRect(read.verticalSide);
    Tell("Call",
         match::official_review::BallLandedInsideRect(_mark, _inbounds) ? "Inbounds!" : "Out of bounds!");
  }
  void Update() override {
    DrawGround(_inbounds, kCyan);
    DrawMark(_mark, kYellow);
  }

 private:
  match::official_review::BallEllipse _mark;
  core::Rect _inbounds;
};

// The same ball as seen by the match, its sender and its receiver.
class BallTimeWarpCalibration final : public BallStudy {
 public:
  using BallStudy::BallStudy;

  void Read(const json::Value& fields) override {
    SetGround(fields);
    _fields = json::Read<TimeWarpFields>(fields.At("ball"), json::Strict, "ball");
    _flight = std::make_unique<match::NewRudaraBallTrajectory>(
        Full(_fields.initialPosition, _fields.initialVelocity,
             Restitution(_fields.initialPosition, _fields.initialVelocity)));
  }

  void Update() override {
    const match::BallVisualParameters& warp = _content->BallVisual;
    auto& [runs, time, stroke, tolerance, latency, receiveDelay, strokeDelay, freeze, from, velocity] =
        _fields;
    if (runs) time += core::Time::Delta();
    if (time > stroke + tolerance + latency + 1) time = 0;
    const float remote = warp.TranslatedBallParametricVisualTime(time, stroke, tolerance);
    const float local = warp.TranslatedBallParametricVisualTimeWithLatency(time, stroke, tolerance, latency);
    const float received = time > receiveDelay ? time - std::max(receiveDelay - freeze, 0.f) : time;
    const float localReceive =
        time > receiveDelay
            ? warp.TranslatedBallParametricVisualTimeWithLatencyAfterReceive(
                  time, receiveDelay, strokeDelay + receiveDelay + stroke, freeze, stroke, tolerance)
            : warp.TranslatedBallParametricVisualTimeWithLatencyBeforeReceive(time, freeze);
    Tell("Time", time);
    Tell("Latest stroke", stroke + tolerance);
    Tell("Latest stroke, with latency", stroke + tolerance + latency);
    Tell("Until the stroke", warp.TranslatedBallVisualTimeUntilStrokeContact(time, stroke));
    Tell("After the stroke",
         warp.TranslatedBallVisualTimeAfterStroke(std::max(time - stroke, 0.f), tolerance));
    Tell("Remote", remote);
    Tell("Local, until the stroke", warp.TranslatedBallVisualTimeUntilStrokeContactWithLatency(time, stroke));
    Tell("Local, after the stroke", warp.TranslatedBallVisualTimeAfterStrokeWithLatency(
                                        std::max(time - stroke - latency, 0.f), tolerance));
    Tell("Local", local);
    Tell("Received, until it is received",
         warp.TranslatedBallParametricVisualTimeWithLatencyBeforeReceive(received, freeze));
    Tell("Received, until the stroke",
         warp.TranslatedBallVisualTimeUntilStrokeContactWithLatency(received, stroke));
    Tell("Received, after the stroke", warp.TranslatedBallVisualTimeAfterStrokeWithLatency(
                                           std::max(received - stroke - latency, 0.f), tolerance));
    Tell("Received", localReceive);
    Tell("Received, with latency",
         warp.TranslatedBallParametricVisualTimeWithLatency(received, stroke, tolerance, latency));

    Draw(*_flight, 2, kWhite);
    constexpr float size = 0.12f;
    const auto show = [&](float at, Color color) { DrawSphere(_flight->PositionAtTime(at), size, color); };
    show(time, kWhite);
    show(remote, kRed);
    show(local, kGreen);
    show(localReceive, kCyan);
    show(stroke, kYellow);
    show(stroke + tolerance, kMagenta);
    show(stroke + tolerance + latency, kBlue);
  }

 private:
  TimeWarpFields _fields;
  std::unique_ptr<match::NewRudaraBallTrajectory> _flight;
};

template <class T>
std::shared_ptr<Study> Make(std::shared_ptr<const GameplayContent> content) {
  return core::Make<T>(std::move(content));
}

}  // namespace

std::span<const Study::Kind> Study::All() {
  static constexpr Kind studies[] = {
      {"TrajectoryStudy", app::Make<TrajectoryStudy>},
      {"NetCollisionTest", app::Make<NetCollisionTest>},
      {"NetPositionTest", app::Make<NetPositionTest>},
      {"GaussianErrorTest", app::Make<GaussianErrorTest>},
      {"InboundsEllipseTest", app::Make<InboundsEllipseTest>},
      {"BallTimeWarpCalibration", app::Make<BallTimeWarpCalibration>},
      {"ComputeTargetPositionManualTest", app::Make<ComputeTargetPositionManualTest>},
      {"ScoreStudy", app::Make<ScoreStudy>},
      {"SwipeFeedbackTest", app::Make<SwipeFeedbackTest>},
      {"CameraPositionTest", app::Make<CameraStudy>}};
  return studies;
}

}  // namespace app
