/*
 * Turns JSON settings into typed values and throws core::Format as soon as one does not fit. The
 * public getters look up their key with Find, check the shape and report through Fail, which puts
 * the path in front of the message. At and Items hand out readers for nested values with a longer
 * path, so an error deep inside still tells where it is. The helpers at the top do not throw for a
 * wrong shape but return nothing, because only the reader knows path and key.
 */
#include "match/simulation/config/content_reader.h"

namespace match {

namespace {

// Reads a list of exactly `count` numbers. One item too many or too few, or one that is not a
// number, rejects the whole list.
std::optional<std::vector<float>> Floats(const json::Value& value, size_t count) {
  if (!value.IsArray() || value.Size() != count) return std::nullopt;
  std::vector<float> numbers;
  for (const json::Value& item : value.Items()) {
    if (!item.IsNumber()) return std::nullopt;
    numbers.push_back(static_cast<float>(item.Real()));
  }
  return numbers;
}

// Returns the pairs of numbers in a list, or none if `value` is anything else.
std::vector<std::pair<float, float>> Pairs(const json::Value& value) {
  std::vector<std::pair<float, float>> pairs;
  if (!value.IsArray()) return pairs;
  for (const json::Value& item : value.Items()) {
    const auto pair = Floats(item, 2);
    // One bad pair discards those already read, so a caller never gets part of a path or curve.
    if (!pair) return {};
    pairs.emplace_back((*pair)[0], (*pair)[1]);
  }
  return pairs;
}

std::optional<core::Curve> ReadCurve(const json::Value& value) {
  const auto points = Pairs(value);
  // An empty result stands for an empty list, a malformed one or no list at all; a curve needs at
  // least one point in each case.
  if (points.empty()) return std::nullopt;
  return core::Curve::Linear(points);
}

}  // namespace

ContentReader::ContentReader(const json::Value& value, std::string path)
    : _value(value), _path(std::move(path)) {
  // Checked once here, so that Find can look up keys without testing the kind again.
  if (!_value.IsObject()) throw core::Format(_path + ": expected an object");
}

const json::Value& ContentReader::Find(std::string_view key) const {
  const json::Value* found = _value.Find(key);
  // Fail does not return, so `found` is not null below.
  if (!found) Fail(key, "a value");
  return *found;
}

void ContentReader::Fail(std::string_view key, std::string_view expected) const {
  throw core::Format(_path + "/" + std::string(key) + ": expected " + std::string(expected));
}

ContentReader ContentReader::At(std::string_view key) const {
  // The child's path grows by the key: "a/b" becomes "a/b/c" for key "c".
  return {Find(key), _path + "/" + std::string(key)};
}

std::vector<ContentReader> ContentReader::Items(std::string_view key) const {
  const json::Value& list = Find(key);
  if (!list.IsArray()) Fail(key, "a list");
  std::vector<ContentReader> items;
  // The size before the append is the item's index, so the first item's path ends in "/0".
  for (const json::Value& item : list.Items())
    items.emplace_back(item, _path + "/" + std::string(key) + "/" + std::to_string(items.size()));
  return items;
}

double ContentReader::GetDouble(std::string_view key) const {
  const json::Value& value = Find(key);
  if (!value.IsNumber()) Fail(key, "a number");
  return value.Real();
}

int32_t ContentReader::GetInt(std::string_view key) const {
  const json::Value& value = Find(key);
  // Stricter than GetDouble: the value must be stored as an integer.
  if (value.GetKind() != json::Kind::Int) Fail(key, "a whole number");
  return static_cast<int32_t>(value.Int());
}

std::string ContentReader::GetText(std::string_view key) const {
  const json::Value& value = Find(key);
  if (!value.IsText()) Fail(key, "a text");
  return value.Text();
}

std::vector<float> ContentReader::GetFloats(std::string_view key, size_t count) const {
  auto numbers = Floats(Find(key), count);
  if (!numbers) Fail(key, std::to_string(count) + " numbers");
  // Moves the list out of the optional instead of copying it.
  return *std::move(numbers);
}

core::Vector3 ContentReader::GetPoint(std::string_view key) const {
  const auto n = GetFloats(key, 3);
  return {n[0], n[1], n[2]};
}

core::Rect ContentReader::GetRect(std::string_view key) const {
  const auto n = GetFloats(key, 4);
  return {n[0], n[1], n[2], n[3]};
}

std::vector<core::Rect> ContentReader::GetRects(std::string_view key) const {
  const json::Value& list = Find(key);
  // An empty list passes and gives no rectangles, unlike GetPath and GetCurves, which want at
  // least one entry.
  if (!list.IsArray()) Fail(key, "a list of rectangles");
  std::vector<core::Rect> rects;
  for (const json::Value& item : list.Items()) {
    const auto n = Floats(item, 4);
    // The message names the list's key, not the index of the bad rectangle.
    if (!n) Fail(key, "rectangles of 4 numbers");
    rects.push_back({(*n)[0], (*n)[1], (*n)[2], (*n)[3]});
  }
  return rects;
}

std::vector<core::Vector2> ContentReader::GetPath(std::string_view key) const {
  std::vector<core::Vector2> path;
  for (const auto& [x, z] : Pairs(Find(key))) path.push_back({x, z});
  // Covers a wrong shape as well as an empty list, since Pairs returns nothing for both.
  if (path.empty()) Fail(key, "one or more [x, z] points");
  return path;
}

core::Curve ContentReader::GetCurve(std::string_view key) const {
  auto curve = ReadCurve(Find(key));
  if (!curve) Fail(key, "a curve: one or more [x, y] points");
  return *std::move(curve);
}

std::vector<core::Curve> ContentReader::GetCurves(std::string_view key) const {
  const json::Value& list = Find(key);
  // Rejects an empty list, so the result has at least one curve.
  if (!list.IsArray() || list.Size() == 0) Fail(key, "a list of curves");
  std::vector<core::Curve> curves;
  for (const json::Value& item : list.Items()) {
    auto curve = ReadCurve(item);
    if (!curve) Fail(key, "curves of one or more [x, y] points");
    curves.push_back(*std::move(curve));
  }
  return curves;
}

std::vector<NamedCurve> ContentReader::GetNamedCurves(std::string_view key) const {
  std::vector<NamedCurve> curves;
  // Each item is a reader of its own, so an error in one names its index as well as its key.
  for (const ContentReader& item : Items(key))
    curves.push_back({item.GetText("name"), item.GetCurve("curve")});
  // Items accepts an empty list, so that case is caught here.
  if (curves.empty()) Fail(key, "a list of curves with their names");
  return curves;
}

}  // namespace match
