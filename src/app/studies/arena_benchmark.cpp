#include "app/studies/arena_benchmark.h"

#include "assets/factories/tour_assets.h"
#include "engine/core/log.h"
#include "engine/core/numbers.h"
#include "engine/core/scene_object.h"
#include "engine/core/time.h"
#include "engine/render/camera.h"
#include "foundation/client/device_quality.h"
#include "foundation/client/lumetta/lumetta.h"
#include "foundation/client/quality_wrapper.h"
#include "metagame/model/matches/metagame_tour_configs.h"
#include "presentation/assembly/match_art.h"
#include "presentation/effects/arena.h"

namespace app {

using foundation::Lumetta;

void LogMeasured() {
  const Lumetta& lumetta = Lumetta::Get();
  const int32_t level = foundation::QualityWrapper::Level();
  const bool isChosen =
      foundation::QualitySettings::GetFirstClassificationQualityLevel().value_or(level) != level;
  for (const auto& figures : {lumetta.GetFormattedData(), lumetta.GetFormattedMetadata(isChosen)})
    for (const auto& [name, value] : figures)  // written whatever the log level is
      logging::Write(logging::Level::Information, name + ": " + value);
}

void SceneBenchmark::Run(std::function<void()> complete, const std::function<void()>& onSetup,
                         std::function<void()> onFinish) {
  core::SceneObject& object = core::SceneObject::Create("SceneBenchmark");
  object.tag = "MainCamera";
  object.Add<render::Camera>().fieldOfView = 50;
  auto& flight = object.Add<SceneBenchmark>();
  flight._complete = std::move(complete);
  flight._onFinish = std::move(onFinish);
  if (onSetup) onSetup();
}

void SceneBenchmark::Update() {
  constexpr float radius = 22, height = 7;  // metres
  const core::Vector3 net{0, 1, 0};
  const float angle = _elapsed / Duration * 2 * core::kPi;
  GetTransform().SetPosition({radius * std::sin(angle), height, -radius * std::cos(angle)});
  GetTransform().SetRotation(core::Quaternion::LookRotation(net - GetTransform().Position()));
  _elapsed += core::Time::Delta();
  if (_elapsed < Duration) return;
  SetEnabled(false);
  GetObject().Destroy();
  if (_onFinish) _onFinish();
  if (const auto complete = _complete) complete();
}

void RudaraBenchmarkController::BenchmarkArena(const std::string& tourId) {
  if (tourId.empty())
    for (const auto& tour : _tours->GetTours(true)) _arenaBenchmarkQueue.push_back(tour.TourId);
  else
    _arenaBenchmarkQueue.push_front(tourId);
  Next();
}

void RudaraBenchmarkController::Next() {
  if (_arenaBenchmarkQueue.empty()) {
    LogMeasured();
    return _restart();
  }
  const std::string tour = _arenaBenchmarkQueue.front();
  _arenaBenchmarkQueue.pop_front();
  _art->Arenas.Load(_art->Tours->GetArenaAssetsById(tour), _tours->GetTerrainTypeByTourId(tour));
  presentation::ResetVisuals(_art->Arenas.Arena(), false);
  const std::string marker = _art->Tours->GetTourAssetsById(tour)->ArenaAssets;
  const core::Ref<RudaraBenchmarkController> self = this;
  SceneBenchmark::Run(
      [self] {
        if (self) self->Next();
      },
      [&] { Lumetta::Get().StartMarker(marker); }, [marker] { Lumetta::Get().StopMarker(marker); });
}

}  // namespace app
