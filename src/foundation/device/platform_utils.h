#pragma once

#include "engine/core/enumeration.h"

namespace foundation {

ENUM(TargetPlatform, int32_t, Undefined, Android, iOS, LinuxGameServer)

struct PlatformUtils {
  static TargetPlatform GetTargetPlatform();  // of this build; Undefined on a developer's machine
};

}  // namespace foundation
