/*
 * Saves a canvas as a PNG of 360 by 780 in the temporary directory and compares its bytes with the
 * kept one. Fewer than one byte in 200 may differ by more than 24.
 */
#pragma once

#include <gtest/gtest.h>

#include "engine/render/texture.h"
#include "engine/ui/canvas.h"

namespace ui {

// Compares a canvas with its reference picture, which somebody has checked.
inline void ExpectLooksLike(Canvas& canvas, const std::filesystem::path& kept) {
  const std::filesystem::path now = std::filesystem::temp_directory_path() / kept.filename();
  // Saved before the reference is looked for, so a first run leaves a picture that can be kept.
  canvas.SavePng(now, 360, 780);
  const std::string advice = "look at " + now.string() + " and keep it if it is better";
  ASSERT_TRUE(std::filesystem::exists(kept)) << advice;

  const auto drawn = render::Texture::Load(now), before = render::Texture::Load(kept);
  ASSERT_EQ(drawn->Bytes().size(), before->Bytes().size());
  size_t different = 0;
  for (size_t i = 0; i < before->Bytes().size(); ++i)
    different += std::abs(int(drawn->Bytes()[i]) - int(before->Bytes()[i])) > 24;
  EXPECT_LT(different, before->Bytes().size() / 200) << advice;
}

}  // namespace ui
