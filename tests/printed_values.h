/*
 * Lists types in a macro that applies another macro to each of them. The header uses it to declare
 * gtest's printers extern and printed_values.cpp to define them, so both cover the same types; a
 * declaration without its definition would fail to link when used.
 */
#pragma once

#include <gtest/gtest.h>

// Printing of common values in failures is compiled once, not in every test.
#define PRINTED_VALUES(OF)                                                                             \
  OF(bool)                                                                                             \
  OF(short)                                                                                            \
  OF(int)                                                                                              \
  OF(unsigned) OF(long) OF(unsigned long) OF(float) OF(double) OF(std::nullptr_t) OF(const void*)      \
      OF(const char*) OF(std::string) OF(std::string_view) OF(std::vector<int>) OF(std::vector<float>) \
          OF(std::vector<std::string>)

#define PRINTED_ELSEWHERE(T) extern template std::string testing::PrintToString<T>(T const&);
PRINTED_VALUES(PRINTED_ELSEWHERE)
#undef PRINTED_ELSEWHERE
