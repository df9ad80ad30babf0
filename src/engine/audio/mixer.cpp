/*
 * Mixes voices of one channel into interleaved stereo. Start, Change and Stop only queue orders
 * under the mutex; Mix takes them over first and then works on _playing without the lock, so
 * callers hardly ever wait for it. Each voice glides from its current values to its goals, and
 * leaves the list when its clip is over or its fade-out is done. The sum then goes through Limit.
 */
#include "engine/audio/mixer.h"

namespace audio {

namespace {
constexpr float Glide = 0.004f;  // seconds that any change of volume or pitch takes at least
}

Mixer::Voice Mixer::Start(std::shared_ptr<const Clip> clip, const VoiceSettings& settings, float seconds) {
  // Voice 0 stands for nothing started. Add relies on clips having samples, as it reads them and
  // divides by their number.
  if (!clip || clip->samples.empty()) return 0;
  const Voice voice = ++_last;
  const std::lock_guard lock(_mutex);
  _orders.push_back({Order::Kind::Start, voice, std::move(clip), settings, double{seconds} * SampleRate});
  return voice;
}
void Mixer::Change(Voice voice, const VoiceSettings& settings) {
  const std::lock_guard lock(_mutex);
  _orders.push_back({Order::Kind::Change, voice, nullptr, settings});
}
void Mixer::Stop(Voice voice, float fade) {
  const std::lock_guard lock(_mutex);
  _orders.push_back({Order::Kind::Stop, voice, nullptr, {.fade = fade}});
}

void Mixer::ApplyOrders() {
  {
    // Swapping keeps the lock short and lets both lists reuse their memory.
    const std::lock_guard lock(_mutex);
    _taken.swap(_orders);
  }
  for (Order& order : _taken) {
    if (order.kind == Order::Kind::Start) {
      // A voice with a fade-in begins silent and glides up to full strength; a paused one stays
      // silent.
      const float strength = order.settings.isPaused || order.settings.fade > 0 ? 0.f : 1.f;
      _playing.push_back({order.voice, std::move(order.clip), order.position, order.settings, order.settings,
                          strength, order.settings.isPaused ? 0.f : 1.f, order.settings.fade * SampleRate});
      continue;
    }
    const auto found = std::ranges::find(_playing, order.voice, &Playing::voice);
    // The voice may have ended before its order arrived.
    if (found == _playing.end()) continue;
    // Even an immediate change is spread over 0.004 s, about 176 samples, as a jump would click.
    found->glide = std::max(order.settings.fade, Glide) * SampleRate;
    if (order.kind == Order::Kind::Stop) {
      found->strengthGoal = 0;
      // From here on changes are ignored, so a voice that fades out can't be brought back.
      found->isEnding = true;
    } else if (!found->isEnding) {
      found->goal = order.settings;
      found->strengthGoal = order.settings.isPaused ? 0.f : 1.f;
    }
  }
  _taken.clear();
}

// Adds a voice to the output. Returns false when the voice is over.
bool Mixer::Add(Playing& one, std::span<float> stereo) {
  const auto& samples = one.clip->samples;
  const auto size = double(samples.size());
  for (size_t i = 0; i + 1 < stereo.size(); i += 2) {
    if (one.glide > 0) {
      // Dividing by the samples left makes the glide linear: with 4 left the shares are 1/4, 1/3,
      // 1/2 and 1, which takes a value from 0 to 1 in steps of 0.25.
      const float share = 1 / std::max(1.f, one.glide--);
      one.now.left += (one.goal.left - one.now.left) * share;
      one.now.right += (one.goal.right - one.now.right) * share;
      one.now.pitch += (one.goal.pitch - one.now.pitch) * share;
      one.strength += (one.strengthGoal - one.strength) * share;
    } else if (one.strengthGoal == 0) {
      // Silent now: a paused voice is kept and its position stands still, a stopped one is over.
      return !one.isEnding;
    }
    if (one.position >= size) {
      if (!one.clip->isLooping) return false;
      // Keeps the part beyond the end, so that loops stay in time: 100.5 in a clip of 100 samples
      // becomes 0.5.
      one.position = std::fmod(one.position, size);
    }
    const auto at = size_t(one.position);
    // After the last sample comes the first one of a loop, or silence.
    const float next = at + 1 < samples.size() ? samples[at + 1] : one.clip->isLooping ? samples[0] : 0;
    // Position 10.25 lies a quarter of the way from sample 10 to sample 11.
    const float sample =
        (samples[at] + (next - samples[at]) * float(one.position - double(at))) * one.strength;
    stereo[i] += sample * one.now.left;
    stereo[i + 1] += sample * one.now.right;
    // The minimum keeps the position moving at any pitch, so that a clip that doesn't loop comes
    // to its end.
    one.position += std::max(0.01f, one.now.pitch);
  }
  return true;
}

void Mixer::Mix(std::span<float> stereo) {
  ApplyOrders();
  if (stereo.empty()) {  // no output: SoundEngine stops voices whose clips are over
    std::erase_if(_playing, [](const Playing& one) { return one.isEnding; });
    return;
  }
  std::ranges::fill(stereo, 0.f);
  std::erase_if(_playing, [&](Playing& one) { return !Add(one, stereo); });
  Limit(stereo);
}

// Amplifies everything, as phones are quiet, and turns it down for a moment where it would get too loud.
void Mixer::Limit(std::span<float> stereo) {
  constexpr float loudness = 2, most = 0.89f, forgets = 0.15f;  // `forgets` in seconds
  // The factor for one sample, by which a peak falls to about 37% in 0.15 s.
  static const float kept = std::exp(-1 / (forgets * SampleRate));
  for (size_t i = 0; i + 1 < stereo.size(); i += 2) {
    // The peak rises at once and sinks slowly, so it is never below the current samples and the
    // output stays within 0.89. A peak of 0.3 gets the full gain of 2, a peak of 1 gets 0.89. Both
    // channels share the gain, which keeps the balance between left and right.
    _peak = std::max({std::abs(stereo[i]), std::abs(stereo[i + 1]), _peak * kept});
    const float gain = std::min(loudness, most / std::max(_peak, 1e-6f));
    stereo[i] *= gain;
    stereo[i + 1] *= gain;
  }
}

}  // namespace audio
