#include "engine/core/vector.h"

#include <gtest/gtest.h>

#include "engine/core/matrix.h"
#include "engine/core/ray.h"
#include "engine/core/rect.h"

using namespace core;

namespace {
void ExpectNear(Vector3 a, Vector3 b, float tolerance = 1e-5f) {
  EXPECT_LE(Distance(a, b), tolerance) << a.x << ", " << a.y << ", " << a.z;
}
}  // namespace

TEST(Vector, ShortVectorsHaveNoDirection) {
  EXPECT_EQ((Vector3{0, 0.00001f, 0}.Normalized().y), 0);
  EXPECT_EQ((Vector3{0, 0.000011f, 0}.Normalized().y), 1);
  EXPECT_TRUE((Vector3{1, 2, 3} == Vector3{1, 2, 3.000005f}));
  EXPECT_FALSE((Vector3{} == Vector3{0, 0.00001f, 0}));
}

TEST(Vector, AnglesHaveTheWorldsSense) {
  EXPECT_FLOAT_EQ(SignedAngle(Vector2::Right, Vector2::Up), 90);
  EXPECT_FLOAT_EQ(SignedAngle(Vector3::Forward, Vector3::Right, Vector3::Up), 90);
  EXPECT_FLOAT_EQ(Angle(Vector3::Zero, Vector3::Right), 0);
  EXPECT_EQ(MoveTowards(Vector3::Zero, {0, 0, 5}, 2), (Vector3{0, 0, 2}));
  EXPECT_EQ(MoveTowards(Vector3::Zero, {0, 0, 5}, 9), (Vector3{0, 0, 5}));
}

TEST(Quaternion, TurnsInALeftHandedWorld) {
  ExpectNear(Quaternion::AngleAxis(90, Vector3::Up) * Vector3::Forward, Vector3::Right);
  ExpectNear(Quaternion::Euler(90, 0, 0) * Vector3::Forward, Vector3::Down);
  ExpectNear(Quaternion::Euler(0, 90, 90) * Vector3::Right, Vector3::Up);  // z before y
  ExpectNear(Quaternion::FromTo(Vector3::Up, Vector3::Down) * Vector3::Up, Vector3::Down);
  ExpectNear(Quaternion::LookRotation(Vector3::Up) * Vector3::Forward, Vector3::Up);
}

TEST(Quaternion, EveryWayThereAndBack) {
  for (float x : {-89.f, -30.f, 0.f, 45.f, 90.f}) {
    for (float y : {0.f, 100.f, 181.f, 350.f}) {
      for (float z : {0.f, 77.f, 200.f}) {
        const Quaternion q = Quaternion::Euler(x, y, z);
        EXPECT_LT(Angle(Quaternion::Euler(q.EulerAngles()), q), 0.2f) << x << ' ' << y << ' ' << z;
        EXPECT_LT(Angle(Quaternion::LookRotation(q * Vector3::Forward, q * Vector3::Up), q), 0.2f);
        ExpectNear(Inverse(q) * (q * Vector3{1, 2, 3}), {1, 2, 3});
      }
    }
  }
  const Quaternion turn = Quaternion::AngleAxis(120, {1, 1, 0});
  EXPECT_NEAR(Angle(Slerp(Quaternion::Identity, turn, 0.25f), Quaternion::Identity), 30, 0.01);
  EXPECT_NEAR(Angle(RotateTowards(Quaternion::Identity, turn, 50), turn), 70, 0.01);
}

TEST(Matrix, TransformsAndInverses) {
  const Quaternion turn = Quaternion::Euler(20, 130, 50);
  const Matrix4x4 a = Matrix4x4::TRS({1, 2, 3}, turn, {2, 3, 0.5f});
  ExpectNear(a.MultiplyPoint({1, 1, 1}), turn * Vector3{2, 3, 0.5f} + Vector3{1, 2, 3});
  const Matrix4x4 b = Matrix4x4::Perspective(60, 1.5f, 0.3f, 100) * a;
  const Matrix4x4 unit = b * b.Inverse();
  for (int row = 0; row < 4; ++row) {
    for (int column = 0; column < 4; ++column) EXPECT_NEAR(unit(row, column), row == column, 1e-5);
  }
  EXPECT_NEAR(a.Determinant(), 3, 1e-4);
  EXPECT_EQ(Matrix4x4::Scale({1, 0, 1}).Inverse(), (Matrix4x4{{}}));
  ExpectNear(Matrix4x4::Perspective(90, 1, 1, 10).MultiplyPoint({0, 5, -10}), {0, 0.5f, 1});
}

TEST(Rect, EdgesAndBoxes) {
  const Rect box{-1, -2, 2, 4};
  EXPECT_TRUE(box.Contains({-1, -2}));
  EXPECT_FALSE(box.Contains({1, 0}));
  EXPECT_FALSE(box.Overlaps({1, 0, 1, 1}));
  EXPECT_EQ(box.Clamped({9, -9}), (Vector2{1, -2}));
  Bounds bounds{{1, 1, 1}, {1, 1, 1}};
  bounds.Encapsulate(Vector3{0, 0, -2});
  EXPECT_EQ(bounds.Min(), (Vector3{0, 0, -2}));
  EXPECT_TRUE(bounds.Contains({2, 2, 2}));
  EXPECT_FALSE(bounds.Contains({2.1f, 2, 2}));
}

TEST(Plane, RayMeetsOnlyWhatLiesAhead) {
  const Plane ground = Plane::Through({5, 1, 5}, Vector3::Up);
  EXPECT_FLOAT_EQ(ground.Raycast({{0, 3, 0}, Vector3::Down}).value(), 2);
  EXPECT_FALSE(ground.Raycast({{0, 3, 0}, Vector3::Up}));
  EXPECT_FALSE(ground.Raycast({{0, 3, 0}, Vector3::Forward}));
}
