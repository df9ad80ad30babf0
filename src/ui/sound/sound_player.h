#pragma once

#include "engine/core/enumeration.h"

namespace core {
class SceneObject;
}

namespace ui {

// Plays the sounds of one bank of the sound engine. The bank stays loaded while any SoundPlayer uses it. A
// sound comes from `source`, or from nowhere in particular if that is null. An event that the bank lacks is
// logged and stays silent.
class SoundPlayer {
 protected:
  explicit SoundPlayer(const std::string& bank);
  // For a bank that doesn't come with the program; `text` is its content. Throws if that can't be read.
  SoundPlayer(const std::string& bank, std::string_view text);

  void PostEvent(std::string_view event, core::SceneObject* source = nullptr) const;
  void StopEvent(std::string_view event, const core::SceneObject* source = nullptr) const;
  void SetSwitch(std::string_view group, std::string_view value,
                 const core::SceneObject* source = nullptr) const;
  template <core::NamedEnum E>
  void SetSwitch(std::string_view group, E value, const core::SceneObject* source = nullptr) const {
    SetSwitch(group, core::Name(value), source);
  }
  void SetParameter(std::string_view parameter, float value, const core::SceneObject* source = nullptr) const;

 private:
  void Keep(const std::string& bank);

  std::shared_ptr<const void> _bank;
};

}  // namespace ui
