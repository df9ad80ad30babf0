#pragma once

#include "engine/audio/recipe.h"
#include "engine/core/curve.h"

namespace audio {

// The id by which code names a sound, event, parameter or state of a bank.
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
  float Vary = 0;  // its pitch differs each time, by up to this share
  float Near = 0;  // metres within which it has its full volume; 0: distance doesn't matter
  std::map<std::string, Points> GainBy, PitchBy;
  float Glide = 0;     // seconds over which its volume follows parameters and states
  std::string Switch;  // a group of switches or states, whose value selects the sound from Cases
  std::map<std::string, std::string> Cases;
  std::string Otherwise;
  std::vector<std::string> OneOf;
};

struct Event {
  std::vector<std::string> Play, Stop;  // sounds to play, events to stop
  float Fade = 0;                       // fade-out of the stopped events, in seconds
};

// Chooses a sound by the states of some groups. An answer's path names a state for each group, in order; "*"
// stands for any state.
struct Dialogue {
  struct Answer {
    std::vector<std::string> Path;
    std::string Play;
  };
  std::vector<std::string> Groups;  // the groups whose states a path names, in the same order
  std::vector<Answer> Answers;      // the first that matches the states is used
};

// A file of sounds. An event that isn't listed plays the sound of its name.
struct Bank {
  std::map<std::string, Sound> Sounds;
  std::map<std::string, Event> Events;
  std::map<std::string, Dialogue> Dialogues;
  std::map<std::string, std::map<std::string, std::map<std::string, float>>>
      States;  // gain by group, state and bus

  static Bank Read(std::string_view text, std::string_view document);
};

}  // namespace audio
