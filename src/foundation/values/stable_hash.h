#pragma once

namespace foundation {

int32_t StableHash(std::string_view text);  // never changes: stored files know entries by it

}  // namespace foundation
