#pragma once

#include "engine/core/matrix.h"

namespace render {

// What every shader knows of the camera that draws, as the block View.
struct ViewBlock {
  core::Matrix4x4 viewProjection;
  core::Vector4 eye;  // w: metres a pixel covers, for each metre of distance
  core::Vector4 right, up, forward;
  core::Vector4 sun;          // towards the light
  core::Vector4 shadowArea;   // least x and z of the ground that the shadow covers, 1 / its size
  core::Vector4 shadowColor;  // w: strength
  core::Vector4 line;  // outline: metres, least pixels, how far it is pushed back; 1 when outlines are drawn
  core::Vector4 time;  // game time; 1 when shadows are drawn
};

// To be put before a shader's own text.
inline constexpr std::string_view ViewDeclaration = R"(
layout(std140) uniform View {
  mat4 viewProjection;
  vec4 eye, right, up, forward, sun, shadowArea, shadowColor, line, time;
};
)";

}  // namespace render
