/*
 * Turns events into mixer voices and follows them from frame to frame. Loading a bank fills tables
 * keyed by id. Post looks up an event there, Choose narrows each of its sounds down to a concrete
 * one, and Play starts a voice and adds a record to `_playing`. Update then moves, adjusts and
 * ends these records, and also runs the mixer whenever no device does. No lock guards the tables
 * and records, so calls belong on one thread; the banks' own threads only make clips.
 */
#include "engine/audio/sound_engine.h"

#include "engine/audio/output.h"
#include "engine/core/files.h"
#include "engine/core/folders.h"
#include "engine/core/frame.h"
#include "engine/core/scene_object.h"
#include "engine/core/time.h"

namespace audio {

using core::SceneObject;
using core::Vector3;

// A sound whose clip is made on first demand, by the bank's thread or by Play, whichever comes
// first. The other one waits in call_once instead of making it twice. A clip that was set
// beforehand, as in PlayClip, is kept.
struct SoundEngine::Loaded {
  Sound sound;
  std::shared_ptr<const Clip> clip;
  std::once_flag made;

  const std::shared_ptr<const Clip>& Made() {
    std::call_once(made, [this] {
      if (!clip) clip = std::make_shared<const Clip>(Synthesise(sound));
    });
    return clip;
  }
};

// One voice and what is needed to follow it. If an event starts several sounds, each has its own
// record, and all share one id.
struct SoundEngine::Playing {
  uint32_t id, event;
  std::shared_ptr<Loaded> sound;
  Mixer::Voice voice;
  // Counts the clip's own time, so a higher pitch uses it up faster. Once the sound is ending, it
  // counts plain seconds of the fade.
  float left;  // seconds; infinity for loops
  float pitch, level;
  core::Ref<SceneObject> source;
  uint64_t key;  // identifies the source, even after it is destroyed
  Vector3 place;
  bool isPaused = false, isEnding = false;
  std::function<void()> onEnd;

  void End(Mixer& mixer, float fade);
};

namespace {

constexpr float kSoftened = 0.004f;  // seconds of fading that keep sudden starts and ends from clicking

// Reads a curve with straight lines between its points, which must be sorted by their first
// number. Between (0, 0) and (10, 1), 5 gives 0.5, while 20 stays at the last value, 1. An empty
// curve gives 1, which changes nothing as a factor.
float At(const Points& points, float value) {
  if (points.empty()) return 1;
  if (value <= points.front()[0]) return points.front()[1];
  for (size_t i = 1; i < points.size(); ++i)
    if (value <= points[i][0])
      return core::Lerp(points[i - 1][1], points[i][1],
                        core::InverseLerp(points[i - 1][0], points[i][0], value));
  return points.back()[1];
}

}  // namespace

SoundEngine& SoundEngine::Get() {
  // Never deleted, so it can still be used while the program's other static objects are destroyed.
  static auto& engine = *new SoundEngine;
  return engine;
}

SoundEngine::SoundEngine()
    : _step(core::Frame::Add(core::Phase::AfterCamera, "sound",
                             [this] { Update(core::Time::UnscaledDelta()); })) {}
SoundEngine::~SoundEngine() = default;

void SoundEngine::OpenOutput() {
  if (!_output) _output = std::make_unique<Output>(_mixer);
}
void SoundEngine::SetPaused(bool paused) {
  if (_output) _output->SetPaused(paused);
}

bool SoundEngine::LoadBank(const std::string& name) {
  // The count is at least 1 already, so the incremented value always converts to true.
  if (const auto found = _banks.find(name); found != _banks.end()) return ++found->second.count;
  const auto text = core::ReadFile(core::Folders::Content() / "audio" / (name + ".json"));
  if (text) LoadBank(name, *text);
  return text.has_value();
}

void SoundEngine::LoadBank(const std::string& name, std::string_view text) {
  if (const auto found = _banks.find(name); found != _banks.end() && _made[name].first == text)
    return void(++found->second.count);
  // Parsed before anything is changed: if the text is malformed, the exception leaves the loaded
  // bank as it was.
  const auto bank = std::make_shared<const Bank>(Bank::Read(text, name));
  UnloadBank(name);
  auto& [made, sounds] = _made[name];
  // The same text as last time reuses the sounds along with the clips they already have. Otherwise
  // the old ones are dropped here, but sounds still playing hold on to theirs.
  if (made != text) {
    made = text;
    sounds.clear();
    for (const auto& [sound, values] : bank->Sounds) sounds[IdOf(sound)] = std::make_shared<Loaded>(values);
  }
  for (const auto& [id, sound] : sounds) _sounds[id] = sound;
  // The thread works on its own copy of the map, which shares the sounds but not the container.
  // Destroying the jthread requests a stop and joins, so unloading waits at most for the clip
  // being made.
  _banks[name] = {1, bank, std::jthread([sounds = sounds](const std::stop_token& stop) {
                    for (const auto& [id, sound] : sounds)
                      if (!stop.stop_requested()) sound->Made();
                  })};
  // These pointers point at one entry but share ownership of the whole bank, so the entry stays
  // valid as long as any of them exists.
  for (const auto& [event, values] : bank->Events) _events[IdOf(event)] = {bank, &values};
  for (const auto& [dialogue, values] : bank->Dialogues) _dialogues[IdOf(dialogue)] = {bank, &values};
  for (const auto& [group, values] : bank->States)
    for (const auto& [value, gains] : values) _states[IdOf(group)][IdOf(value)] = gains;
}

void SoundEngine::UnloadBank(const std::string& name) {
  const auto found = _banks.find(name);
  if (found == _banks.end() || --found->second.count > 0) return;
  // Keeps the bank alive beyond the erase, as its names are needed to clear the tables. Voices
  // that are playing go on, since each record holds its own sound.
  const auto bank = found->second.bank;
  _banks.erase(found);
  for (const auto& [sound, values] : bank->Sounds) _sounds.erase(IdOf(sound));
  for (const auto& [event, values] : bank->Events) _events.erase(IdOf(event));
  for (const auto& [dialogue, values] : bank->Dialogues) _dialogues.erase(IdOf(dialogue));
}

// Names of sounds count as well, because Post plays a sound directly if no event has that id.
bool SoundEngine::IsEvent(uint32_t event) const { return _events.contains(event) || _sounds.contains(event); }

SoundEngine::Key SoundEngine::KeyOf(uint32_t name, const SceneObject* source) {
  return {source ? source->GetLife().Key() : 0, name};
}

void SoundEngine::SetSwitch(uint32_t group, uint32_t value, const SceneObject* source) {
  _switches[KeyOf(group, source)] = value;
}
uint32_t SoundEngine::GetSwitch(uint32_t group, const SceneObject* source) const {
  auto found = _switches.find(KeyOf(group, source));
  if (found == _switches.end()) found = _switches.find(KeyOf(group, nullptr));
  return found == _switches.end() ? 0 : found->second;
}
void SoundEngine::SetParameter(uint32_t parameter, float value, const SceneObject* source) {
  _parameters[KeyOf(parameter, source)] = _masterAudioEnabled ? value : 0;
}
float SoundEngine::GetParameter(uint32_t parameter, const SceneObject* source) const {
  auto found = _parameters.find(KeyOf(parameter, source));
  if (found == _parameters.end()) found = _parameters.find(KeyOf(parameter, nullptr));
  return found == _parameters.end() ? 0 : found->second;
}

// A linear congruential generator. Its low bits are the least random and are dropped. The result
// stays below 1, so Choose can't index past the end of a list.
float SoundEngine::Random() {
  _seed = _seed * 1664525u + 1013904223u;
  return float(_seed >> 8) / float(1 << 24);
}

// Follows references until it reaches a sound that is neither a random choice nor a switch. OneOf
// takes precedence over Switch. Each step may lead to another choice, so a switch on the ground
// can pick a sound that in turn picks one of several footsteps.
std::shared_ptr<SoundEngine::Loaded> SoundEngine::Choose(uint32_t id, const SceneObject* source, int depth) {
  const auto found = _sounds.find(id);
  // Unknown, or a circle of sounds that refer to each other.
  if (found == _sounds.end() || depth > 8) return nullptr;
  const std::shared_ptr<Loaded> loaded = found->second;
  const Sound& sound = loaded->sound;
  if (!sound.OneOf.empty())
    return Choose(IdOf(sound.OneOf[size_t(Random() * float(sound.OneOf.size()))]), source, depth + 1);
  if (sound.Switch.empty()) return loaded;
  const uint32_t value = GetSwitch(IdOf(sound.Switch), source);
  for (const auto& [name, chosen] : sound.Cases)
    if (IdOf(name) == value) return Choose(IdOf(chosen), source, depth + 1);
  return Choose(IdOf(sound.Otherwise), source, depth + 1);
}

// Returns a sound's volume at its source.
float SoundEngine::LevelOf(const Sound& sound, const SceneObject* source) const {
  // A disabled sound is only silent. It still starts and runs its course, so onEnd comes on time,
  // and a loop can be heard again once enabled.
  if (!(sound.Bus.starts_with("music") ? _enableMusic : _enableSFX)) return 0;
  float gain = sound.Gain;
  for (const auto& [parameter, points] : sound.GainBy)
    gain *= At(points, GetParameter(IdOf(parameter), source));
  // States are global, so the source's own switches don't count here. The gains of all matching
  // groups multiply: two groups that halve a bus leave a quarter.
  for (const auto& [group, values] : _states)
    if (const auto state = values.find(GetSwitch(group, nullptr)); state != values.end())
      if (const auto bus = state->second.find(sound.Bus); bus != state->second.end()) gain *= bus->second;
  return gain;
}

// Derives what the mixer needs from the record's level, pitch, place and pause flag. These must be
// up to date before the call.
VoiceSettings SoundEngine::Settings(const Playing& playing) const {
  const Sound& sound = playing.sound->sound;
  VoiceSettings settings{.pitch = playing.pitch, .isPaused = playing.isPaused};
  for (const auto& [parameter, points] : sound.PitchBy)
    settings.pitch *= At(points, GetParameter(IdOf(parameter), playing.source.Get()));

  float gain = playing.level, side = 0;
  if (sound.Near > 0 && listener) {
    const Vector3 way = playing.place - listener->Position();
    const float distance = way.Magnitude();
    // Full volume within `Near`, then falling with distance: with a Near of 5, a sound 20 away has
    // a quarter of its gain.
    gain *= sound.Near / std::max(sound.Near, distance);
    // The view is narrow: what is at the edge of the picture is heard from the side.
    constexpr float edge = 0.25f;
    // At a distance of 10, a sound 1 to the right gives 1 / 2.5 = 0.4. The lower bound of 1
    // prevents a division by zero and keeps close sounds from jumping between the sides. Clamping
    // to 0.85 leaves a little for the far ear.
    side = core::Clamp(Dot(way, listener->Right()) / std::max(distance * edge, 1.f), -0.85f, 0.85f);
  }
  // Keeps the total power the same wherever the sound is: left² + right² is always 2 * gain². In
  // the middle both sides get exactly `gain`.
  settings.left = gain * std::sqrt((1 - side) / 2) * std::numbers::sqrt2_v<float>;
  settings.right = gain * std::sqrt((1 + side) / 2) * std::numbers::sqrt2_v<float>;
  return settings;
}

uint32_t SoundEngine::Play(uint32_t event, std::shared_ptr<Loaded> sound, SceneObject* source, uint32_t id) {
  if (!sound || !_masterAudioEnabled) return 0;
  // If the bank's thread hasn't made this clip yet, it is made here, or waited for. After that,
  // `clip` can be read directly.
  if (sound->Made()->samples.empty()) return 0;
  auto playing = std::make_unique<Playing>();
  playing->id = id;
  playing->event = event;
  playing->sound = std::move(sound);
  playing->source = source;
  playing->key = source ? source->GetLife().Key() : 0;
  if (source) playing->place = source->GetTransform().Position();
  // A Vary of 0.1 gives between 0.9 and 1.1 times the sound's pitch.
  playing->pitch = playing->sound->sound.Pitch * (1 + (Random() * 2 - 1) * playing->sound->sound.Vary);
  // Starts at its goal, so Glide only smooths later changes.
  playing->level = LevelOf(playing->sound->sound, source);
  const Clip& clip = *playing->sound->clip;
  playing->left = clip.isLooping ? std::numeric_limits<float>::infinity() : clip.Seconds();
  VoiceSettings settings = Settings(*playing);
  if (clip.isLooping) settings.fade = kSoftened;  // a loop has no quiet first sample
  playing->voice = _mixer.Start(playing->sound->clip, settings);
  _playing.push_back(std::move(playing));
  return id;
}

uint32_t SoundEngine::Post(uint32_t event, SceneObject* source, std::function<void()> onEnd) {
  const uint32_t id = ++_last;
  const auto found = _events.find(event);
  if (found == _events.end()) {
    if (!Play(event, Choose(event, source), source, id)) return 0;
  } else {
    const auto known = found->second;
    // Stopping comes first, so an event that names itself replaces its earlier sounds and not the
    // ones it is about to start.
    for (const std::string& other : known->Stop) Stop(IdOf(other), source, known->Fade);
    bool plays = false;
    // Starts all sounds under the same id; one that can't play doesn't hold back the others. An
    // event that only stops others returns 0 and drops onEnd.
    for (const std::string& sound : known->Play)
      plays |= Play(event, Choose(IdOf(sound), source), source, id) != 0;
    if (!plays) return 0;
  }
  // Only the sound started last carries the callback, so it runs once, when that sound ends.
  _playing.back()->onEnd = std::move(onEnd);
  return id;
}

uint32_t SoundEngine::PlaySound(uint32_t sound, SceneObject* source) {
  return Play(sound, Choose(sound, source), source, ++_last);
}

// Wraps the clip in a sound of its own. Its event is 0, so it can be stopped by playing id or
// along with everything on its source, but not by an event's name.
uint32_t SoundEngine::PlayClip(std::shared_ptr<const Clip> clip, SceneObject* source, float gain, float pitch,
                               float near) {
  if (!clip) return 0;
  auto own = std::make_shared<Loaded>();
  own->sound.Gain = gain;
  own->sound.Pitch = pitch;
  own->sound.Near = near;
  own->clip = std::move(clip);
  return Play(0, std::move(own), source, ++_last);
}

// For both event and source, 0 or null matches everything. Sounds that are ending are skipped, so
// a second Stop doesn't restart their fade. `action` must not add or remove records.
void SoundEngine::ForEach(uint32_t event, const SceneObject* source,
                          const std::function<void(Playing&)>& action) {
  const uint64_t key = source ? source->GetLife().Key() : 0;
  for (const auto& playing : _playing)
    if (!playing->isEnding && (event == 0 || playing->event == event) && (key == 0 || playing->key == key))
      action(*playing);
}

void SoundEngine::Playing::End(Mixer& mixer, float fade) {
  mixer.Stop(voice, fade);
  // Update removes the record once the fade is over, or sooner if the clip runs out first.
  left = std::min(left, std::max(fade, kSoftened));
  isEnding = true;
  // Update doesn't count down paused sounds, so one stopped during a pause would otherwise stay in
  // the list forever.
  isPaused = false;
}

void SoundEngine::Stop(uint32_t event, const SceneObject* source, float fade) {
  ForEach(event, source, [&](Playing& one) { one.End(_mixer, fade); });
}
void SoundEngine::StopAll(const SceneObject* source) { Stop(0, source); }

void SoundEngine::Pause(uint32_t event, const SceneObject* source, float fade) {
  ForEach(event, source, [&](Playing& one) {
    // Has to be set before Settings, which copies it. Update then leaves the remaining time and
    // level alone until Resume.
    one.isPaused = true;
    VoiceSettings settings = Settings(one);
    settings.fade = fade;
    _mixer.Change(one.voice, settings);
  });
}
void SoundEngine::Resume(uint32_t event, const SceneObject* source, float fade) {
  ForEach(event, source, [&](Playing& one) {
    one.isPaused = false;
    VoiceSettings settings = Settings(one);
    settings.fade = fade;
    _mixer.Change(one.voice, settings);
  });
}

void SoundEngine::StopPlaying(uint32_t id, float fade) {
  ForEach(0, nullptr, [&](Playing& one) {
    if (one.id == id) one.End(_mixer, fade);
  });
}

// A sound that is fading out no longer counts as playing, but a paused one does.
bool SoundEngine::IsPlaying(uint32_t id) const {
  return std::ranges::any_of(_playing, [&](const auto& one) { return one->id == id && !one->isEnding; });
}

// The first answer that fits wins, so special cases must stand before general ones. An answer's
// path may be shorter than `path`, and "*" fits any value: {"A", "*"} fits A, B and also A, B, C,
// but not A alone.
uint32_t SoundEngine::Resolve(uint32_t dialogue, std::span<const uint32_t> path) const {
  const auto found = _dialogues.find(dialogue);
  if (found == _dialogues.end()) return 0;
  for (const Dialogue::Answer& answer : found->second->Answers) {
    bool fits = answer.Path.size() <= path.size();
    for (size_t i = 0; fits && i < answer.Path.size(); ++i)
      fits = answer.Path[i] == "*" || IdOf(answer.Path[i]) == path[i];
    if (fits) return answer.Play.empty() ? 0 : IdOf(answer.Play);
  }
  return 0;
}

std::vector<uint32_t> SoundEngine::GroupsOf(uint32_t dialogue) const {
  std::vector<uint32_t> groups;
  if (const auto found = _dialogues.find(dialogue); found != _dialogues.end())
    for (const std::string& group : found->second->Groups) groups.push_back(IdOf(group));
  return groups;
}

std::vector<uint32_t> SoundEngine::DialoguesAffectedBy(uint32_t group) const {
  std::vector<uint32_t> dialogues;
  for (const auto& [id, dialogue] : _dialogues)
    if (std::ranges::find(dialogue->Groups, group, IdOf) != dialogue->Groups.end()) dialogues.push_back(id);
  return dialogues;
}

// Tracks playing sounds by the game's clock: they end at the same moment with and without loudspeakers.
void SoundEngine::Update(float seconds) {
  // Tells whether somebody takes samples from the mixer. If nobody does, its voices stand still,
  // and this method has to see to them.
  const bool isHeard = _recording || (_output && _output->IsRunning());
  std::vector<std::function<void()>> ended;
  for (auto& one : _playing) {
    // Follows the source while it exists. After that, a sound stays where it was last, and one
    // that doesn't loop plays to its end.
    if (one->source)
      one->place = one->source->GetTransform().Position();
    else if (one->key && !one->isEnding && std::isinf(one->left)) {  // loops end with their source
      _mixer.Stop(one->voice, 0.1f);
      one->left = 0.1f;
      one->isEnding = true;
    }
    if (one->isPaused) continue;
    const Sound& sound = one->sound->sound;
    // Closes the same share of the gap per second at any frame rate: with a Glide of 0.5, about
    // 63% after half a second.
    const float share = sound.Glide > 0 ? 1 - std::exp(-seconds / sound.Glide) : 1;
    one->level += (LevelOf(sound, one->source.Get()) - one->level) * share;
    const VoiceSettings settings = Settings(*one);
    // At pitch 2, a clip of one second is over after half a second, whereas a fade takes the same
    // time at any pitch.
    one->left -= seconds * (one->isEnding ? 1 : settings.pitch);
    if (one->left > 0) {
      if (!one->isEnding) _mixer.Change(one->voice, settings);
      continue;
    }
    // While nothing is heard, the voice hasn't moved on in the mixer and wouldn't end there by
    // itself.
    if (!one->isEnding && !isHeard) _mixer.Stop(one->voice);
    // Callbacks wait until the loop is over, since they may post events, and adding to `_playing`
    // would invalidate its iterators.
    if (one->onEnd) ended.push_back(std::move(one->onEnd));
    one = nullptr;
  }
  std::erase(_playing, nullptr);
  if (_recording) {
    const size_t before = _recording->size();
    // Rounds to whole frames of two samples, left and right.
    _recording->resize(before + size_t(std::lround(seconds * SampleRate)) * 2);
    _mixer.Mix(std::span(*_recording).subspan(before));
  } else if (!isHeard) {
    // Carries out the waiting orders without making sound. Otherwise they would pile up until a
    // device runs.
    _mixer.Mix({});
  }
  for (const auto& onEnd : ended) onEnd();
}

// Only mixes. Records still end, and callbacks still run, in Update alone.
void SoundEngine::Render(std::span<float> stereo) { _mixer.Mix(stereo); }

}  // namespace audio
