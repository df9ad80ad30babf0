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
// They are those of a developer, whose choices this installation keeps. Before anybody else asks for Settings().
configuration::DebugRuntimeConfiguration& PlayAsDeveloper();
// How cards of two characters move, whatever operators say, until the program ends.
void OverrideDualCharacterEffectMode(configuration::DualCharacterEffectMode mode);

// Takes over what operators set, as it comes with a login, also for this device: vibrations, the gamepad,
// picture qualities, how far a finger moves before it drags. If it can't be read, all stays as it was.
void ApplyRemoteSettings(const json::Value& remoteConfigs);
void ApplyRemoteSettings();  // as they are now, at the program's start

}  // namespace session
