/*
 * Moves two walkers around the edges of court areas and lets the match camera follow one while
 * looking at the other. The constructor creates the camera and the walkers, Read gives the walkers
 * their paths and the camera its mode, and each Update passes on the current positions. The
 * walkers advance in their own Update, so CameraStudy only reads where they are. The destructor
 * takes the created scene objects down again.
 */
#include "app/studies/camera_study.h"

#include "engine/core/fields.h"
#include "engine/core/scene_object.h"
#include "engine/core/time.h"
#include "match/simulation/config/rudara_court_properties.h"
#include "presentation/camera/court_interest_points.h"
#include "presentation/camera/gameplay_camera.h"
#include "presentation/devtools/arc_drawer.h"
#include "presentation/gameplay_assets_factory.h"

namespace app {

using core::Vector3;
using match::CourtSide;
using match::HalfCourtSide;

ENUM(CameraGameState, int32_t, Rally, Service)
ENUM(WalkableArea, int32_t, RallyArea, ServiceDeuceArea, ServiceAdArea, ReceiveDeuceArea, ReceiveAdArea)

struct CameraFields {
  CameraGameState gameState = CameraGameState::Rally;
  // The same value means opposite ends of the court for the two: Read looks up the player's area
  // on the negative half and the opponent's on the positive one.
  WalkableArea playerWalkableArea = WalkableArea::RallyArea, opponentWalkableArea = WalkableArea::RallyArea;
  // The walking speed of both walkers in court units per second, not a blending factor.
  float lerpSpeed = 3;
};

}  // namespace app

FIELDS(app::CameraFields, {"gameState", &R::gameState}, {"playerWalkableArea", &R::playerWalkableArea},
       {"opponentWalkableArea", &R::opponentWalkableArea}, {"lerpSpeed", &R::lerpSpeed})

namespace app {

// The rectangle's y becomes the world's z. Neighbouring corners share an edge, so the walk never
// cuts across the area. Each call starts the walk again at the first corner.
void CourtAutoWalk::Setup(const core::Rect& path, float speed) {
  _corners = {{{path.x, 0, path.y},
               {path.XMax(), 0, path.y},
               {path.XMax(), 0, path.YMax()},
               {path.x, 0, path.YMax()}}};
  _speed = speed;
  _current = 0;
  _elapsed = 0;
  GetTransform().SetPosition(_corners[0]);
}

void CourtAutoWalk::Update() {
  const Vector3 from = _corners[_current], to = _corners[(_current + 1) % _corners.size()];
  // The lower bound keeps a zero or negative speed from dividing by zero; the walker then creeps
  // at 0.001 units per second.
  const float leg = Distance(from, to) / std::max(_speed, 1e-3f);
  // A leg of 6 units at speed 3 lasts 2 s, so after 0.5 s the share is 0.25 and the walker is 1.5
  // units along. A leg without length counts as done and is left after one frame.
  const float share = leg > 0 ? _elapsed / leg : 1;
  GetTransform().SetPosition(core::Lerp(from, to, std::min(share, 1.f)));
  _elapsed += core::Time::Delta();
  if (_elapsed < leg) return;
  _current = (_current + 1) % _corners.size();
  // Time beyond the end of the leg isn't carried over, so the next leg starts exactly at its
  // corner.
  _elapsed = 0;
}

namespace {

const core::Rect& AreaOf(const match::RudaraCourtProperties& court, WalkableArea area, HalfCourtSide half) {
  switch (area) {
    case WalkableArea::ServiceDeuceArea: return court.GetServerWalkArea(CourtSide::DeuceCourt, half);
    case WalkableArea::ServiceAdArea: return court.GetServerWalkArea(CourtSide::AdCourt, half);
    case WalkableArea::ReceiveDeuceArea: return court.GetServiceReceiverWalkArea(CourtSide::DeuceCourt, half);
    case WalkableArea::ReceiveAdArea: return court.GetServiceReceiverWalkArea(CourtSide::AdCourt, half);
    // Leaves the switch for the return below, which also serves any value without a case.
    case WalkableArea::RallyArea: break;
  }
  return court.GetRallyWalkArea(half);
}

}  // namespace

CameraStudy::CameraStudy(std::shared_ptr<const match::GameplayContent> content)
    : _content(std::move(content)), _camera(&presentation::GameplayAssetsFactory().CreateCamera()) {
  for (auto& player : _players) player = &core::SceneObject::Create("Player").Add<CourtAutoWalk>();
  _camera->SetInterestPointsFactory(presentation::GameplayAssetsFactory().CreateInterestPointsFactory());
  _camera->SetAttributes(*_content->Configuration);
  // The negative half matches the side on which Read places _players[0], the one the camera
  // follows.
  _camera->Setup(CourtSide::DeuceCourt, HalfCourtSide::Negative);
  _camera->SetPlayerTransform(_players[0]->GetTransform());
  _camera->SetOpponentTransform(_players[1]->GetTransform());
}

CameraStudy::~CameraStudy() {
  if (_camera) _camera->GetObject().Destroy();
  for (const auto& player : _players)
    if (player) player->GetObject().Destroy();
}

void CameraStudy::Read(const json::Value& fields) {
  const auto read = json::Read<CameraFields>(fields.At("camera"), json::Strict, "camera");
  _players[0]->Setup(AreaOf(*_content->Court, read.playerWalkableArea, HalfCourtSide::Negative),
                     read.lerpSpeed);
  _players[1]->Setup(AreaOf(*_content->Court, read.opponentWalkableArea, HalfCourtSide::Positive),
                     read.lerpSpeed);
  // The mode is independent of the areas, so a serving camera can be tried with rally paths and
  // the other way round.
  _camera->SetMode(read.gameState == CameraGameState::Service ? match::CameraMode::ServingCamera
                                                              : match::CameraMode::RallyCamera);
}

void CameraStudy::Update() {
  const Vector3 player = _players[0]->GetTransform().Position(),
                opponent = _players[1]->GetTransform().Position();
  _camera->SetFollow(player);
  _camera->SetLookAt(opponent);
  constexpr float height = 1.8f, width = 0.3f;
  // Each walker is marked by a column of five spheres, centred 0.3, 0.6, 0.9, 1.2 and 1.5 above
  // its position.
  for (const Vector3 place : {player, opponent})
    for (float up = width; up < height; up += width)
      devtools::DrawSphere(place + Vector3::Up * up, width, core::Color::White);
  Tell("Player", player);
  Tell("Opponent", opponent);
}

}  // namespace app
