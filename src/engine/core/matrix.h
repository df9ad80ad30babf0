#pragma once

#include "engine/core/quaternion.h"

namespace core {

// Column-major, as the graphics card reads it. Points are columns: (a * b) * p == a * (b * p).
struct Matrix4x4 {
  std::array<float, 16> m = {1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1};

  static const Matrix4x4 Identity;

  static Matrix4x4 TRS(Vector3 position, Quaternion rotation, Vector3 scale);
  static Matrix4x4 Translate(Vector3 offset) { return TRS(offset, Quaternion::Identity, Vector3::One); }
  static Matrix4x4 Scale(Vector3 scale) { return TRS(Vector3::Zero, Quaternion::Identity, scale); }
  // Into clip space, depths from −1 to 1; the eye looks along its own −z.
  static Matrix4x4 Perspective(float verticalDegrees, float aspect, float nearPlane, float farPlane);
  static Matrix4x4 Orthographic(float left, float right, float bottom, float top, float nearPlane,
                                float farPlane);

  constexpr float operator()(int row, int column) const { return m[static_cast<size_t>(column * 4 + row)]; }
  constexpr float& operator()(int row, int column) { return m[static_cast<size_t>(column * 4 + row)]; }
  bool operator==(const Matrix4x4&) const = default;

  Vector3 MultiplyPoint(Vector3 point) const;  // with the perspective division
  constexpr Vector3 MultiplyPoint3x4(Vector3 p) const {
    return {m[0] * p.x + m[4] * p.y + m[8] * p.z + m[12], m[1] * p.x + m[5] * p.y + m[9] * p.z + m[13],
            m[2] * p.x + m[6] * p.y + m[10] * p.z + m[14]};
  }
  constexpr Vector3 MultiplyVector(Vector3 v) const {  // without the translation
    return {m[0] * v.x + m[4] * v.y + m[8] * v.z, m[1] * v.x + m[5] * v.y + m[9] * v.z,
            m[2] * v.x + m[6] * v.y + m[10] * v.z};
  }

  float Determinant() const;
  Matrix4x4 Inverse() const;  // all zeros when there is none
  Matrix4x4 Transposed() const;
  Vector3 Position() const { return {m[12], m[13], m[14]}; }
};
inline constexpr Matrix4x4 Matrix4x4::Identity{};

Matrix4x4 operator*(const Matrix4x4& a, const Matrix4x4& b);
Vector4 operator*(const Matrix4x4& a, Vector4 v);

}  // namespace core
