/*
 * Counts the set or clear bits of a 32-bit integer; the cast is needed because std::popcount takes
 * no signed types.
 */
#pragma once

namespace match::IntExtension {

constexpr int SetBits(int32_t n) { return std::popcount(static_cast<uint32_t>(n)); }
constexpr int UnsetBits(int32_t n) { return 32 - SetBits(n); }
constexpr int MatchingBits(int32_t n, bool value) { return value ? SetBits(n) : UnsetBits(n); }

}  // namespace match::IntExtension
