#pragma once

#include "engine/audio/bank.h"
#include "engine/audio/mixer.h"
#include "engine/core/event.h"
#include "engine/core/ref.h"
#include "engine/core/vector.h"

namespace core {
class SceneObject;
class Transform;
}  // namespace core

namespace audio {

class Output;

// Plays the sounds that the loaded banks assign to events. All ids are IdOf(name). Without loudspeakers
// everything works the same way, only silently.
class SoundEngine : public core::Object {
 public:
  static SoundEngine& Get();  // the program's instance
  SoundEngine();
  ~SoundEngine() override;

  void OpenOutput();  // starts to play on the loudspeakers
  void SetPaused(bool paused);
  // From now on, each update appends its sound to `stereo`. For use without loudspeakers; null ends it.
  void Record(std::vector<float>* stereo) { _recording = stereo; }

  // Loads content/audio/<name>.json. Returns false if there is no such file. Each LoadBank needs its
  // UnloadBank. The sounds are synthesised on another thread.
  bool LoadBank(const std::string& name);
  void UnloadBank(const std::string& name);
  void LoadBank(const std::string& name, std::string_view text);  // from memory. Throws core::Format

  bool IsEvent(uint32_t event) const;
  // Plays an event. Returns a playing id, or 0 if there is nothing to play. Without a source, a sound whose
  // volume depends on distance comes from the world's origin.
  uint32_t Post(uint32_t event, core::SceneObject* source = nullptr, std::function<void()> onEnd = {});
  // Affects what an event plays on `source`, or everywhere if that is null. `fade` is in seconds.
  void Stop(uint32_t event, const core::SceneObject* source, float fade = 0);
  void Pause(uint32_t event, const core::SceneObject* source, float fade = 0);
  void Resume(uint32_t event, const core::SceneObject* source, float fade = 0);
  void StopPlaying(uint32_t playingId, float fade = 0);
  void StopAll(const core::SceneObject* source = nullptr);
  bool IsPlaying(uint32_t playingId) const;

  // Switches and parameters belong to an object, or to everything if `source` is null. An object without its
  // own value has the general one.
  void SetSwitch(uint32_t group, uint32_t value, const core::SceneObject* source);
  uint32_t GetSwitch(uint32_t group, const core::SceneObject* source) const;
  void SetState(uint32_t group, uint32_t value) { SetSwitch(group, value, nullptr); }
  void SetParameter(uint32_t parameter, float value, const core::SceneObject* source = nullptr);
  float GetParameter(uint32_t parameter, const core::SceneObject* source = nullptr) const;

  // While master audio is off, no sound begins, dialogues are silent and parameters are set to 0. Stopping
  // sounds and setting switches still work.
  bool MasterAudioEnabled() const { return _masterAudioEnabled; }
  void MasterAudioEnabled(bool enabled) { _masterAudioEnabled = enabled; }
  // The player's own settings. Music is what plays on buses whose names begin with "music".
  bool EnableMusic() const { return _enableMusic; }
  void EnableMusic(bool enabled) { _enableMusic = enabled; }
  bool EnableSFX() const { return _enableSFX; }
  void EnableSFX(bool enabled) { _enableSFX = enabled; }

  // Returns the sound that a dialogue chooses for the states in `path`, or 0 for silence.
  uint32_t Resolve(uint32_t dialogue, std::span<const uint32_t> path) const;
  std::vector<uint32_t> DialoguesAffectedBy(uint32_t group) const;
  std::vector<uint32_t> GroupsOf(uint32_t dialogue) const;  // whose states make up its paths, in order
  uint32_t PlaySound(uint32_t sound, core::SceneObject* source = nullptr);

  // Plays a clip that belongs to no bank, see AudioSource.
  uint32_t PlayClip(std::shared_ptr<const Clip> clip, core::SceneObject* source, float gain = 1,
                    float pitch = 1, float near = 0);

  core::Ref<core::Transform> listener;  // where sounds are heard from; null: distance doesn't matter

  void Update(float seconds);            // called in each frame
  void Render(std::span<float> stereo);  // mixes at once, for files and tests; not while an output is open

 private:
  struct Loaded;
  struct Playing;
  struct Key {
    uint64_t object;  // 0: the general value
    uint32_t name;
    auto operator<=>(const Key&) const = default;
  };
  static Key KeyOf(uint32_t name, const core::SceneObject* source);
  std::shared_ptr<Loaded> Choose(uint32_t sound, const core::SceneObject* source, int depth = 0);
  uint32_t Play(uint32_t event, std::shared_ptr<Loaded> sound, core::SceneObject* source, uint32_t id);
  float LevelOf(const Sound& sound, const core::SceneObject* source) const;
  VoiceSettings Settings(const Playing& playing) const;
  float Random();
  void ForEach(uint32_t event, const core::SceneObject* source, const std::function<void(Playing&)>& action);

  Mixer _mixer;
  std::unique_ptr<Output> _output;  // plays the mixer
  std::vector<float>* _recording = nullptr;
  struct LoadedBank {
    int count;  // how often it was loaded
    std::shared_ptr<const Bank> bank;
    std::jthread making;
  };
  std::map<std::string, LoadedBank> _banks;
  using LoadedSounds = std::map<uint32_t, std::shared_ptr<Loaded>>;
  LoadedSounds _sounds;
  // The sounds made from each bank's text. They outlive the bank, as every match and session loads it again.
  std::map<std::string, std::pair<std::string, LoadedSounds>> _made;
  std::map<uint32_t, std::shared_ptr<const Event>> _events;
  std::map<uint32_t, std::shared_ptr<const Dialogue>> _dialogues;
  std::map<uint32_t, std::map<uint32_t, std::map<std::string, float>>> _states;
  std::map<Key, uint32_t> _switches;
  std::map<Key, float> _parameters;
  std::vector<std::unique_ptr<Playing>> _playing;
  uint32_t _last = 0, _seed = 1;
  bool _masterAudioEnabled = true, _enableMusic = true, _enableSFX = true;
  core::Connection _step;
};

}  // namespace audio
