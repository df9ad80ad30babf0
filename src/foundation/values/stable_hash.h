#pragma once

namespace foundation {

int32_t StableHash(std::string_view text);  // must never change: stored files identify entries by it

}  // namespace foundation
