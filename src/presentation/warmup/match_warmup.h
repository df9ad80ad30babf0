#pragma once

#include "engine/core/task.h"
#include "match/model/signature_move_type.h"

namespace core {
class SceneObject;
class Transform;
}  // namespace core

namespace presentation {

// Something that a match will show, identified by `TemplateName`.
struct WarmupTarget {
  std::string TemplateName;
  std::function<void(core::Transform& parent)> Create;
  bool IsUi = false;  // true if the target lies on a canvas
};

// What a match will show.
struct MatchWarmupRequest {
  std::string StringId;  // empty: none
  match::SignatureMoveType SignatureMove = match::SignatureMoveType::None;
  bool HasEnergyDrinks = false;
  bool IncludeHud = false;  // adds what every match shows
  bool Hidden = true;       // false: in front of the match's camera, and in its HUD
};

struct MatchShaderWarmupResult {
  bool Completed = false;      // false if it was cancelled
  bool BundleSkipped = false;  // something couldn't be made
  int32_t VariantCount = 0;    // materials, and kinds of widgets
};

// Prepares the graphics driver. Otherwise the picture stands still for a moment when something is first drawn
// in a new way. Whatever a match will show is drawn beforehand, small and out of sight, and only once in the
// program's life.
class MatchVfxWarmupService final : public core::Object {
 public:
  static std::vector<WarmupTarget> Resolve(const MatchWarmupRequest& request);

  // Draws the effects, then the HUD. Once cancelled, only what was finished before counts as drawn.
  core::Task<MatchShaderWarmupResult> WarmupAsync(MatchWarmupRequest request, core::CancelToken token = {});
  core::Task<MatchShaderWarmupResult> WarmupTargetsAsync(std::vector<WarmupTarget> targets,
                                                         core::CancelToken token = {}, bool hidden = true);

 private:
  std::set<std::string> _warmed;
};

}  // namespace presentation
