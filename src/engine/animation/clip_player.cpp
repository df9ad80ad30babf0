#include "engine/animation/clip_player.h"

namespace animation {

ClipPlayer::ClipPlayer(std::vector<std::shared_ptr<const Clip>> clips, bool playsAtOnce) {
  auto controller = std::make_shared<Controller>();
  auto& states = controller->layers.emplace_back().states;
  for (auto& clip : clips) {
    const std::string name = clip->name;
    states.push_back({.name = name, .motion = std::move(clip)});
  }
  states.insert(playsAtOnce ? states.end() : states.begin(), State{.name = std::string(Nothing)});
  SetController(std::move(controller));
}

void ClipPlayer::Play() {
  if (!GetController()) return;
  for (const State& state : GetController()->layers.front().states)
    if (state.name != Nothing) return Animator::Play(state.name);
}

bool ClipPlayer::IsPlaying() const {
  const Playing now = Current();
  if (now.length == 0 && now.rounds > 0) return false;
  const Clip* clip = nullptr;
  if (!GetController()) return false;
  for (const State& state : GetController()->layers.front().states)
    if (core::NameId(state.name) == now.state && !state.motion.entries.empty())
      clip = state.motion.entries.front().clip.get();
  return clip && (clip->isLooping || now.rounds < 1);
}

}  // namespace animation
