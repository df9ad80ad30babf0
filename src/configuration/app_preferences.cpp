/*
 * Keeps the player's settings in the preferences store, without a copy in memory: getters read the
 * store, and setters write to it and save at once. Changes of music or sound effects also go to
 * the callback, which gets both states each time.
 */
#include "configuration/app_preferences.h"

#include "engine/core/preferences.h"

namespace configuration {

using core::Preferences;

constexpr const char *kMusic = "MusicEnabled", *kSfx = "SFXEnabled",
                     *kStrokeType = "StrokeTypeIndicatorEnabled",
                     *kSwipeSensitivity = "SwipeSensitivityModifier";
constexpr const char* kChatMuted = "ChatEnabled";  // 1 means muted, as all versions have stored it

// The bool is stored as 1 or 0, which is what the getters compare with.
static void Store(const char* key, bool value) {
  Preferences::SetInt(key, value);
  Preferences::Save();
}

// Applies the stored state at startup. The callback must not be an empty function, as calling one
// throws.
RudaraAppPreferences::RudaraAppPreferences(SwitchSound switchSound) : _switchSound(std::move(switchSound)) {
  _switchSound(GetMusicEnabled(), GetSfxEnabled());
}

// Music is on until the player turns it off.
bool RudaraAppPreferences::GetMusicEnabled() const { return Preferences::GetInt(kMusic, 1) == 1; }

void RudaraAppPreferences::EnableMusic(bool isOn) {
  // Called before the new value is stored, so it is passed directly; GetMusicEnabled would still
  // return the old one.
  _switchSound(isOn, GetSfxEnabled());
  Store(kMusic, isOn);
}

bool RudaraAppPreferences::GetSfxEnabled() const { return Preferences::GetInt(kSfx, 1) == 1; }

void RudaraAppPreferences::EnableSfx(bool isOn) {
  _switchSound(GetMusicEnabled(), isOn);
  Store(kSfx, isOn);
}

std::optional<bool> RudaraAppPreferences::GetStrokeTypeIndicatorEnabled() const {
  // Without the check for the key, a player who never chose would look like one who switched it
  // off.
  return Preferences::Has(kStrokeType) ? std::optional(Preferences::GetInt(kStrokeType) == 1) : std::nullopt;
}

void RudaraAppPreferences::EnableStrokeTypeIndicator(bool isOn) { Store(kStrokeType, isOn); }

bool RudaraAppPreferences::GetChatMuted() const { return Preferences::GetInt(kChatMuted) == 1; }

void RudaraAppPreferences::ToggleChat() { Store(kChatMuted, !GetChatMuted()); }

std::optional<float> RudaraAppPreferences::GetSwipeSensitivity() const {
  return Preferences::Has(kSwipeSensitivity) ? std::optional(Preferences::GetFloat(kSwipeSensitivity))
                                             : std::nullopt;
}

void RudaraAppPreferences::SetSwipeSensitivity(float modifier) {
  Preferences::SetFloat(kSwipeSensitivity, modifier);
  Preferences::Save();
}

void RudaraAppPreferences::RevertToDefaults() {
  // Deletes the key instead of writing a number, so GetSwipeSensitivity returns nullopt again and
  // the caller's own default applies.
  Preferences::Delete(kSwipeSensitivity);
  Preferences::Save();
}

}  // namespace configuration
