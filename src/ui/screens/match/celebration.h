#pragma once

namespace presentation {
class EndMatchCamera;
}

namespace ui {

class MetagameAudioCollection;

// Lets the winner celebrate after a match or a replay, then calls `ended`, which shows the result. `sounds`
// may be null.
void Celebrate(presentation::EndMatchCamera& camera,
               const std::shared_ptr<const MetagameAudioCollection>& sounds, bool isWon,
               const std::string& winnersLook, std::function<void()> ended);

}  // namespace ui
