#pragma once

#include "engine/core/curve.h"
#include "engine/core/json.h"
#include "engine/core/rect.h"
#include "match/simulation/config/named_curve.h"

namespace match {

// Reads gameplay settings, which have short forms for points, areas and curves. A missing or empty value
// throws an error that names file and key. So mistakes show when the files load, never in a match.
class ContentReader {
 public:
  ContentReader(const json::Value& value, std::string path);

  ContentReader At(std::string_view key) const;
  std::vector<ContentReader> Items(std::string_view key) const;
  const json::Value& Raw() const { return _value; }

  double GetDouble(std::string_view key) const;
  float GetFloat(std::string_view key) const { return static_cast<float>(GetDouble(key)); }
  int32_t GetInt(std::string_view key) const;
  std::string GetText(std::string_view key) const;
  core::Vector3 GetPoint(std::string_view key) const;  // [x, y, z]
  core::Rect GetRect(std::string_view key) const;      // [x, z, width, depth]
  std::vector<core::Rect> GetRects(std::string_view key) const;
  std::vector<core::Vector2> GetPath(std::string_view key) const;  // [[x, z], ...], at least one
  core::Curve GetCurve(std::string_view key) const;  // [[x, y], ...], straight lines, flat beyond the ends
  std::vector<core::Curve> GetCurves(std::string_view key) const;
  std::vector<NamedCurve> GetNamedCurves(std::string_view key) const;  // [{"name": ..., "curve": ...}, ...]

 private:
  const json::Value& Find(std::string_view key) const;
  std::vector<float> GetFloats(std::string_view key, size_t count) const;
  [[noreturn]] void Fail(std::string_view key, std::string_view expected) const;

  json::Value _value;
  std::string _path;
};

}  // namespace match
