#pragma once

namespace backend {

// Monday 2025-01-06, from which events and clubs' contests count their weeks.
inline constexpr int64_t kFirstMonday = 1'736'121'600;

}  // namespace backend
