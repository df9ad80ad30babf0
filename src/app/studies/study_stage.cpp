/*
 * Finds a study by the name of its scene and runs it over an arena. The constructor makes the
 * study, a camera and a canvas, reads the scene once, and only then joins the frame loop, because
 * a study's Update relies on an earlier Read. From then on each frame picks up a saved file,
 * updates the study and prints its results.
 */
#include "app/studies/study_stage.h"

#include "assets/factories/tour_assets.h"
#include "engine/core/fields.h"
#include "engine/core/frame.h"
#include "engine/core/log.h"
#include "engine/core/scene_object.h"
#include "engine/render/camera.h"
#include "engine/ui/canvas.h"
#include "presentation/assembly/match_art.h"
#include "presentation/devtools/debug_hud_view.h"
#include "presentation/effects/arena.h"

namespace app {

namespace {

struct View {
  std::string tourId = "Tour1";
  match::TerrainType terrain = match::TerrainType::Hard;
  core::Vector3 from{4, 15, -31}, to{0, 0, -1.5f};  // the whole court, on a phone
};

}  // namespace

}  // namespace app

FIELDS(app::View, {"tourId", &R::tourId}, {"terrain", &R::terrain}, {"from", &R::from}, {"to", &R::to})

namespace app {

StudyStage::StudyStage(const std::string& scene, std::shared_ptr<const match::GameplayContent> content,
                       std::shared_ptr<presentation::MatchArt> art)
    : _fields(scene), _art(std::move(art)) {
  const auto kind = std::ranges::find(Study::All(), scene, &Study::Kind::Name);
  if (kind == Study::All().end()) throw core::Argument("there is no study " + scene);
  _study = kind->Make(std::move(content));
  core::SceneObject& eye = core::SceneObject::Create("StudyCamera");
  eye.tag = "MainCamera";
  eye.Add<render::Camera>().fieldOfView = 50;
  // The camera is made even if the study brings its own, since Read moves it in either case; it
  // then just stays inactive.
  eye.SetActive(!_study->HasCamera());
  _eye = &eye.GetTransform();
  _screen = &ui::Canvas::Create("Study", 1).GetTransform();
  devtools::DebugHUDView::Create(*_screen);
  Read();
  _step = core::Frame::Add(core::Phase::AfterCamera, "study", [this] { Update(); });
}

StudyStage::~StudyStage() {
  for (const auto& part : {_eye, _screen})
    if (part) part->GetObject().Destroy();
}

void StudyStage::Read() {
  // The order limits what a mistake can change: one in the view stops here before the study is
  // touched, and one in the study's fields stops before the arena and camera change.
  const auto view = json::Read<View>(_fields.Get().At("view"), json::Strict, "view");
  _study->Read(_fields.Get());
  _art->Arenas.Load(_art->Tours->GetArenaAssetsById(view.tourId), view.terrain);
  presentation::ResetVisuals(_art->Arenas.Arena(), false);
  _eye->SetPosition(view.from);
  _eye->SetRotation(core::Quaternion::LookRotation(view.to - view.from));
}

void StudyStage::Update() {
  // Reread deals with text that doesn't parse. Fields that parse but don't suit the view or the
  // study throw from Read and are caught here, so the frame loop goes on.
  if (_fields.Reread()) try {
      Read();
    } catch (const core::Error& error) {
      logging::Warning("The study goes on as it was: {reason}", {error.what()});
    }
  _study->Update();
  std::string text;
  for (const auto& [name, value] : _study->Results()) text += name + ": " + value + "\n";
  _screen->GetObject().GetInChildren<devtools::DebugHUDView>()->Show(text);
}

}  // namespace app
