#pragma once

#include "engine/core/task.h"
#include "match/model/signature_move_type.h"

namespace core {
class SceneObject;
class Transform;
}  // namespace core

namespace presentation {

// Something that a match will show, by a name of its own.
struct WarmupTarget {
  std::string TemplateName;
  std::function<void(core::Transform& parent)> Create;
  bool IsUi = false;  // it lies on a canvas
};

// Whose things a match will show.
struct MatchWarmupRequest {
  std::string StringId;  // empty: none
  match::SignatureMoveType SignatureMove = match::SignatureMoveType::None;
  bool HasEnergyDrinks = false;
  bool IncludeHud = false;  // what every match shows, too
  bool Hidden = true;       // else before the match's camera, and in its HUD
};

struct MatchShaderWarmupResult {
  bool Completed = false;      // else it was cancelled
  bool BundleSkipped = false;  // something couldn't be made
  int32_t VariantCount = 0;    // materials, and kinds of widgets
};

// The graphics driver prepares itself for each new way of drawing when it first comes, and the picture stands still
// meanwhile. So whatever a match will show is drawn once before, small and out of sight. Each thing is, once in the
// program's life.
class MatchVfxWarmupService final : public core::Object {
 public:
  static std::vector<WarmupTarget> Resolve(const MatchWarmupRequest& request);

  core::Task<MatchShaderWarmupResult> WarmupAsync(
      MatchWarmupRequest request, core::CancelToken token = {});  // cancelled: it counts nothing
  core::Task<MatchShaderWarmupResult> WarmupTargetsAsync(std::vector<WarmupTarget> targets,
                                                         core::CancelToken token = {}, bool hidden = true);

 private:
  std::set<std::string> _warmed;
};

}  // namespace presentation
