/*
 * Builds, multiplies and inverts 4×4 matrices for placing objects and projecting them into clip
 * space. The builders' brace lists run column by column, so every four numbers are one column.
 * Determinant and Inverse both start from Cofactors, which works out the 2×2 minors once for all
 * the sums that share them.
 */
#include "engine/core/matrix.h"

namespace core {
namespace {

// The minors of a matrix, for its determinant and inverse. In double, so that transforming a point there and
// back leaves it in place.
struct Cofactors {
  // Entry i belongs to the columns kPairs[i]; the index tables below depend on that order.
  std::array<double, 6> upper, lower;  // 2×2 determinants of the first two and the last two rows
  explicit Cofactors(const Matrix4x4& a) {
    static constexpr int kPairs[6][2] = {{0, 1}, {0, 2}, {0, 3}, {1, 2}, {1, 3}, {2, 3}};
    const auto minor = [&](int row, const int(&columns)[2]) {
      return double(a(row, columns[0])) * a(row + 1, columns[1]) -
             double(a(row, columns[1])) * a(row + 1, columns[0]);
    };
    for (size_t i = 0; i < 6; ++i) {
      upper[i] = minor(0, kPairs[i]);
      lower[i] = minor(2, kPairs[i]);
    }
  }
  // Expands along the first two rows: each upper minor meets the lower minor of the other two
  // columns, so their indices add up to 5.
  double Determinant() const {
    return upper[0] * lower[5] - upper[1] * lower[4] + upper[2] * lower[3] + upper[3] * lower[2] -
           upper[4] * lower[1] + upper[5] * lower[0];
  }
};

}  // namespace

Matrix4x4 Matrix4x4::TRS(Vector3 position, Quaternion rotation, Vector3 scale) {
  // The scaled axes are rotated and become the first three columns, so scale acts before rotation
  // and translation comes last.
  const Vector3 x = rotation * Vector3{scale.x, 0, 0}, y = rotation * Vector3{0, scale.y, 0},
                z = rotation * Vector3{0, 0, scale.z};
  return {{x.x, x.y, x.z, 0, y.x, y.y, y.z, 0, z.x, z.y, z.z, 0, position.x, position.y, position.z, 1}};
}

Matrix4x4 Matrix4x4::Perspective(float verticalDegrees, float aspect, float nearPlane, float farPlane) {
  const float focus = 1 / Tan(verticalDegrees * kDegreesToRadians / 2), depth = nearPlane - farPlane;
  // With planes at 1 and 3, the depth entries are −2 and −3 and w is −z: z = −1 gives −1 / 1 = −1,
  // and z = −3 gives 3 / 3 = 1.
  return {{focus / aspect, 0, 0, 0, 0, focus, 0, 0, 0, 0, (farPlane + nearPlane) / depth, -1, 0, 0,
           2 * farPlane * nearPlane / depth, 0}};
}

Matrix4x4 Matrix4x4::Orthographic(float left, float right, float bottom, float top, float nearPlane,
                                  float farPlane) {
  const float width = right - left, height = top - bottom, depth = farPlane - nearPlane;
  return {{2 / width, 0, 0, 0, 0, 2 / height, 0, 0, 0, 0, -2 / depth, 0, -(right + left) / width,
           -(top + bottom) / height, -(farPlane + nearPlane) / depth, 1}};
}

Vector3 Matrix4x4::MultiplyPoint(Vector3 p) const {
  // The divisor is w, from the bottom row; it is 1 for matrices from TRS.
  return MultiplyPoint3x4(p) / (m[3] * p.x + m[7] * p.y + m[11] * p.z + m[15]);
}

float Matrix4x4::Determinant() const { return static_cast<float>(Cofactors(*this).Determinant()); }

Matrix4x4 Matrix4x4::Inverse() const {
  const Cofactors c(*this);
  const double determinant = c.Determinant();
  // The inner braces zero the array; a plain {} would give the identity, the member's default.
  if (determinant == 0) return {{}};
  const auto& a = *this;
  const auto& u = c.upper;
  const auto& l = c.lower;
  // Expands one 3×3 cofactor along a single row of this matrix, whose index is the first argument.
  const auto row = [&](int column, const std::array<double, 3>& minors, std::array<int, 3> columns,
                       double sign) {
    double sum = a(column, columns[0]) * minors[0] - a(column, columns[1]) * minors[1] +
                 a(column, columns[2]) * minors[2];
    return static_cast<float>(sign * sum / determinant);
  };
  // Row r of the inverse uses every column but r; the first two entries come from the lower rows' minors.
  static constexpr std::array<int, 3> kOthers[4] = {{1, 2, 3}, {0, 2, 3}, {0, 1, 3}, {0, 1, 2}};
  // For r = 0 the columns are 1, 2, 3; dropping each in turn leaves the pairs (2, 3), (1, 3), (1,
  // 2), which are entries 5, 4, 3.
  static constexpr std::array<size_t, 3> kMinors[4] = {{5, 4, 3}, {5, 2, 1}, {4, 2, 0}, {3, 1, 0}};
  Matrix4x4 out;
  for (int r = 0; r < 4; ++r) {
    const auto& k = kMinors[r];
    const std::array<double, 3> low = {l[k[0]], l[k[1]], l[k[2]]}, high = {u[k[0]], u[k[1]], u[k[2]]};
    const double sign = r % 2 ? -1 : 1;
    // The inverse is transposed against the cofactors: entry (r, 0) leaves out row 0 and column r,
    // so it expands along row 1 with the minors of rows 2 and 3.
    out(r, 0) = row(1, low, kOthers[r], sign);
    out(r, 1) = row(0, low, kOthers[r], -sign);
    out(r, 2) = row(3, high, kOthers[r], sign);
    out(r, 3) = row(2, high, kOthers[r], -sign);
  }
  return out;
}

Matrix4x4 Matrix4x4::Transposed() const {
  Matrix4x4 out;
  for (int row = 0; row < 4; ++row) {
    for (int column = 0; column < 4; ++column) out(column, row) = (*this)(row, column);
  }
  return out;
}

Matrix4x4 operator*(const Matrix4x4& a, const Matrix4x4& b) {
  Matrix4x4 out;
  for (int column = 0; column < 4; ++column) {
    for (int row = 0; row < 4; ++row) {
      out(row, column) = a(row, 0) * b(0, column) + a(row, 1) * b(1, column) + a(row, 2) * b(2, column) +
                         a(row, 3) * b(3, column);
    }
  }
  return out;
}

Vector4 operator*(const Matrix4x4& a, Vector4 v) {
  const auto row = [&](int r) { return a(r, 0) * v.x + a(r, 1) * v.y + a(r, 2) * v.z + a(r, 3) * v.w; };
  return {row(0), row(1), row(2), row(3)};
}

}  // namespace core
