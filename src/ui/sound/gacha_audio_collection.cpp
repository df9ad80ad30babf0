/*
 * Plays sounds that exist once per tier, by adding the tier's number to the event name: tier 2
 * posts the given name with "2" at its end.
 */
#include "ui/sound/gacha_audio_collection.h"

#include "engine/core/log.h"
#include "platform/modules/observability_tools_wrapper.h"

namespace ui {

void GachaAudioCollection::PlayTier(std::string_view what, std::string event, int32_t tier,
                                    core::SceneObject* source) const {
  if (tier >= 1 && tier <= 3) return PostEvent(event + std::to_string(tier), source);
  // Recorded but not thrown, so a wrong tier only costs the sound.
  const core::OutOfRange error("Trying to play unavailable Gacha " + std::string(what) +
                               " sound: " + std::to_string(tier));
  logging::Error(error.what());
  platform::ObservabilityToolsWrapper::RecordException(error);
}

}  // namespace ui
