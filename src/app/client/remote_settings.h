#pragma once

namespace json {
class Value;
}

namespace app {

// Takes over what the online services set for this device at the login: vibrations, the gamepad, what each
// picture quality and resolution mean, how far a finger moves before it drags, whether game centres lead into
// the menus. What they don't name is as usual.
void ApplyRemoteSettings(const json::Value& remoteConfigs);

}  // namespace app
