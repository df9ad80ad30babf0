/*
 * Maps the JSON fields of a bank to its structs and checks what their types can't express. Read
 * parses the text strictly, then goes through the sounds and throws at the first bad melody or
 * curve.
 */
#include "engine/audio/bank.h"

#include "engine/core/error.h"
#include "engine/core/fields.h"

// BaseFields brings in the fields of Recipe, so a sound lists them beside its own.
FIELDS(audio::Sound, {json::BaseFields<audio::Recipe>()}, {"Bus", &R::Bus}, {"Gain", &R::Gain},
       {"Pitch", &R::Pitch}, {"Vary", &R::Vary}, {"Near", &R::Near}, {"GainBy", &R::GainBy},
       {"PitchBy", &R::PitchBy}, {"Glide", &R::Glide}, {"Switch", &R::Switch}, {"Cases", &R::Cases},
       {"Otherwise", &R::Otherwise}, {"OneOf", &R::OneOf})
FIELDS(audio::Event, {"Play", &R::Play}, {"Stop", &R::Stop}, {"Fade", &R::Fade})
FIELDS(audio::Dialogue::Answer, {"Path", &R::Path}, {"Play", &R::Play})
FIELDS(audio::Dialogue, {"Groups", &R::Groups}, {"Answers", &R::Answers})
FIELDS(audio::Bank, {"Sounds", &R::Sounds}, {"Events", &R::Events}, {"Dialogues", &R::Dialogues},
       {"States", &R::States})

namespace audio {

Bank Bank::Read(std::string_view text, std::string_view document) {
  auto bank = json::Read<Bank>(json::Parse(text, document), json::Strict, document);
  for (const auto& [name, sound] : bank.Sounds) {
    CheckMelodies(sound);
    // A point is read as a list of any length, so [[0, 1], [5]] gets this far and is refused for
    // its second point. The error names document, sound and parameter.
    for (const auto* curves : {&sound.GainBy, &sound.PitchBy})
      for (const auto& [parameter, points] : *curves)
        if (std::ranges::any_of(points, [](const auto& point) { return point.size() != 2; }))
          throw core::Format(std::string(document) + "/Sounds/" + name + ": " + parameter +
                             " wants pairs of numbers");
  }
  return bank;
}

}  // namespace audio
