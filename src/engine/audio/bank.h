#pragma once

#include "engine/audio/recipe.h"
#include "engine/core/curve.h"

namespace audio {

// Names as the game's code holds them.
constexpr uint32_t IdOf(std::string_view name) {
  uint32_t hash = 0x811c9dc5u;
  for (const char c : name) hash = (hash ^ static_cast<unsigned char>(c)) * 0x01000193u;
  return hash;
}

using Points = std::vector<std::vector<float>>;  // [[value of a parameter, factor], ...]

// What an event plays: a recipe, or one of several other sounds.
struct Sound : Recipe {
  std::string Bus = "effects";
  float Gain = 1, Pitch = 1;
  float Vary = 0;  // share by which its pitch differs each time
  float Near = 0;  // metres up to which it keeps its strength; 0: it comes from nowhere
  std::map<std::string, Points> GainBy, PitchBy;
  float Glide = 0;     // seconds in which its strength follows parameters and states
  std::string Switch;  // a group of switches or states; its value names the sound
  std::map<std::string, std::string> Cases;
  std::string Otherwise;
  std::vector<std::string> OneOf;
};

struct Event {
  std::vector<std::string> Play, Stop;  // sounds; events
  float Fade = 0;                       // seconds, for those that stop
};

// Tells which sound goes with a path of arguments. "*" takes any.
struct Dialogue {
  struct Answer {
    std::vector<std::string> Path;
    std::string Play;
  };
  std::vector<std::string> Groups;  // whose states the paths name, in their order
  std::vector<Answer> Answers;      // the first that fits
};

// A file of sounds. An event that isn't listed plays the sound of its name.
struct Bank {
  std::map<std::string, Sound> Sounds;
  std::map<std::string, Event> Events;
  std::map<std::string, Dialogue> Dialogues;
  std::map<std::string, std::map<std::string, std::map<std::string, float>>>
      States;  // group, value, bus: its gain

  static Bank Read(std::string_view text, std::string_view document);
};

}  // namespace audio
