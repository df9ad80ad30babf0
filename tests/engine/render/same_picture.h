/*
 * Compares two picture files byte by byte: a byte counts as different if it is off by more than
 * 24, and fewer than 0.5% may be.
 */
#pragma once

#include <gtest/gtest.h>

#include "engine/render/texture.h"

namespace render {

// Allows small differences, because graphics drivers round differently.
inline void ExpectSamePicture(const std::string& reference, const std::string& drawn) {
  const auto was = Texture::Load(reference), is = Texture::Load(drawn);
  // Ends the comparison here on a mismatch, because the loop reads both pictures by one length.
  ASSERT_EQ(was->Bytes().size(), is->Bytes().size());
  size_t different = 0;
  for (size_t i = 0; i < is->Bytes().size(); ++i)
    different += std::abs(std::to_integer<int>(was->Bytes()[i]) - std::to_integer<int>(is->Bytes()[i])) > 24;
  EXPECT_LT(double(different) / double(is->Bytes().size()), 0.005) << "see " << drawn;
}

}  // namespace render
