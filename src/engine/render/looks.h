#pragma once

#include "engine/core/matrix.h"

namespace render {

// What every shader knows about the camera that is drawing, as the block View.
struct ViewBlock {
  core::Matrix4x4 viewProjection;
  core::Vector4 eye;                 // w: metres that the picture's height covers, for each metre of distance
  core::Vector4 right, up, forward;  // of the camera
  core::Vector4 sun;                 // towards the light
  core::Vector4 shadowArea;          // least x and z of the ground that the shadow covers, 1 / its size
  core::Vector4 shadowColor;         // w: strength
  core::Vector4 line;    // outline width: metres, least share of picture height; w: 1 while drawing outlines
  core::Vector4 behind;  // added in clip space to push a point back: only its depth changes
  core::Vector4 time;    // seconds of game time; 1 while shadows are drawn; the picture's height in pixels
};

// Vectors that are packed into a texture lie in rows of this length.
inline constexpr int VectorsInRow = 1024;

// Precedes the text of every look's shader.
inline constexpr std::string_view ViewDeclaration = R"(
layout(std140) uniform View {
  mat4 viewProjection;
  vec4 eye, right, up, forward, sun, shadowArea, shadowColor, line, behind, time;
};
vec4 Fetch(sampler2D vectors, int index) { return texelFetch(vectors, ivec2(index & 1023, index >> 10), 0); }
)";

}  // namespace render
