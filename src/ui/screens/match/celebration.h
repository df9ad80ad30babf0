#pragma once

namespace presentation {
class EndMatchCamera;
}

namespace ui {

class MetagameAudioCollection;

// The winner celebrates after a match or a replay, then `ended` shows the result. Without sounds it is
// silent.
void Celebrate(presentation::EndMatchCamera& camera,
               const std::shared_ptr<const MetagameAudioCollection>& sounds, bool isWon,
               const std::string& winnersLook, std::function<void()> ended);

}  // namespace ui
