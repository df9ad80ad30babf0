#pragma once

namespace platform {

int64_t GetAvailableMemoryMB();  // 0 when the system doesn't tell

}  // namespace platform
