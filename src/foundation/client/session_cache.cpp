#include "foundation/client/session_cache.h"

#include "foundation/client/frame_rate_wrapper.h"
#include "foundation/client/quality_wrapper.h"
#include "foundation/client/resolution_wrapper.h"

namespace foundation {

void SessionCache::EvaluateQualityChanges() {
  const auto differs = [](int32_t level, int32_t given) { return given >= 0 && level != given; };
  const bool isTempered = differs(QualityWrapper::Level(), QualityWrapper::DefaultLevel) ||
                          differs(ResolutionWrapper::Level, ResolutionWrapper::DefaultResolutionLevel()) ||
                          (FrameRateWrapper::DefaultFramerate >= 0 &&
                           FrameRateWrapper::Level != FrameRateWrapper::DefaultFramerateLevel());
  SessionMetadata["QualityTempered"] = isTempered ? "True" : "False";
}

}  // namespace foundation
