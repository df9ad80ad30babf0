#include "ui/sound/gacha_audio_collection.h"

#include "engine/core/log.h"

namespace ui {

void GachaAudioCollection::PlayTier(std::string_view what, std::string event, int32_t tier,
                                    core::SceneObject* source) const {
  if (tier >= 1 && tier <= 3)
    PostEvent(event + std::to_string(tier), source);
  else
    logging::Error("Trying to play unavailable Gacha {what} sound: {tier}", {what, tier});
}

}  // namespace ui
