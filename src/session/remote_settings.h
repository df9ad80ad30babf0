#pragma once

namespace configuration {
enum class DualCharacterEffectMode : int32_t;
class DebugRuntimeConfiguration;
class IRuntimeConfiguration;
}  // namespace configuration
namespace json {
class Value;
}

namespace session {

// The switches and tuning values of this process. Until a login they are as shipped.
const std::shared_ptr<configuration::IRuntimeConfiguration>& Settings();
// Makes Settings() return settings that developers can change. This installation stores their choices. Call
// this before anybody else calls Settings().
configuration::DebugRuntimeConfiguration& EnableDeveloperSettings();
// Sets how cards with two characters move, until the program ends. Overrides the operators' setting.
void OverrideDualCharacterEffectMode(configuration::DualCharacterEffectMode mode);

// Takes over the operators' settings that come with a login, and applies them to this device: vibrations, the
// gamepad, picture quality, and how far a finger moves before it drags. If they can't be read, nothing
// changes.
void ApplyRemoteSettings(const json::Value& remoteConfigs);
void ApplyRemoteSettings();  // applies the current ones, at the program's start

}  // namespace session
