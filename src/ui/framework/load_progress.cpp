/*
 * Combines many loading figures into one and shapes it for a bar. Values are pulled from the
 * sources on each call and never cached, so a source can change at any moment without telling its
 * map.
 */
#include "ui/framework/load_progress.h"

#include "engine/core/error.h"
#include "engine/core/numbers.h"

namespace ui {

void LoadProgressMap::AddLoadProgress(std::shared_ptr<ILoadProgress> progress, int32_t weight) {
  const std::string name = progress->LoadName();
  if (_loadings.contains(name)) throw core::Argument("\"" + name + "\" is loaded already");
  _loadings[name] = {weight, std::move(progress)};
}

void LoadProgressMap::ReplaceLoadProgress(std::shared_ptr<ILoadProgress> progress) {
  const auto found = _loadings.find(progress->LoadName());
  if (found == _loadings.end())
    AddLoadProgress(std::move(progress), 1);
  else
    found->second.LoadProgress = std::move(progress);
}

float LoadProgressMap::LoadProgress() const {
  float sum = 0;
  int32_t weights = 0;
  for (const auto& [name, entry] : _loadings) {
    sum += entry.LoadProgress->LoadProgress() * float(entry.Weight);
    weights += entry.Weight;
  }
  // Loads at 1 with weight 1 and at 0.5 with weight 3 give 2.5 / 4 = 0.625.
  return weights > 0 ? sum / float(weights) : 1;
}

SmoothProgress::SmoothProgress(std::string loadName, float minCurrentProgress, float maxAuxProgress)
    : Progress(std::make_shared<ZeroLoadProgress>("")),
      _loadName(std::move(loadName)),
      _minCurrentProgress(minCurrentProgress),
      _maxAuxProgress(maxAuxProgress) {}

float SmoothProgress::LoadProgress() const {
  const float real = Progress->LoadProgress();
  // With 0.1 and 0.2 as the two settings, a real 0.15 gives 0.1 + 0.2 * 0.5 = 0.2. At 0.3 both
  // values meet, and above that the real one wins.
  const float fake =
      _minCurrentProgress + _maxAuxProgress * core::Clamp01(real / (_minCurrentProgress + _maxAuxProgress));
  return core::Clamp01(std::max(fake, real)) * 0.99f;
}

}  // namespace ui
