#pragma once

namespace backend {

// "2.9.1" is older than "2.10". An empty one is older than all others.
bool IsOlderVersion(std::string_view version, std::string_view other);

}  // namespace backend
