#pragma once

namespace json {
class Value;
}

namespace app {

// Takes over what the online services set for this device at the login: vibrations, the gamepad, what each
// picture quality allows, how far a finger moves before it drags. What they don't name is as usual.
void ApplyRemoteSettings(const json::Value& remoteConfigs);

}  // namespace app
