/*
 * Implements the three visitors of a component's fields. The writer and the reader pass each value
 * on to the network classes. The comparer collects the local fields first and, after Turn, matches
 * the remote ones to them by position, noting whether any pair differs and keeping both sides for
 * the text.
 */
#include "match/serializer/snapshot_fields.h"

#include "match/netcode/messages/network_reader.h"
#include "match/netcode/messages/network_writer.h"

namespace match {

namespace {

// Integers, bools and strings must be equal; floats and vectors prefer the overloads below.
template <class T>
bool IsClose(const T& a, const T& b) {
  return a == b;
}
// 1.0 and 1.0005 are close, 1.0 and 1.002 aren't.
bool IsClose(float a, float b) {
  const float difference = a - b;
  return difference >= -0.001f && difference <= 0.001f;  // false for NaN
}
bool IsClose(core::Vector3 a, core::Vector3 b) {
  return IsClose(a.x, b.x) && IsClose(a.y, b.y) && IsClose(a.z, b.z);
}

std::string ToText(int32_t value) { return std::to_string(value); }
std::string ToText(bool value) { return value ? "True" : "False"; }
std::string ToText(const std::string& value) { return value; }
std::string ToText(float value) {
  // The longest float has 39 digits before the point, so 46 bytes are enough with sign, point,
  // decimals and terminator.
  char text[64];
  std::snprintf(text, sizeof text, "%.4f", value);
  return text;
}
std::string ToText(core::Vector3 v) {
  return "(" + ToText(v.x) + ", " + ToText(v.y) + ", " + ToText(v.z) + ")";
}

}  // namespace

void FieldWriter::Short(int16_t& value) { _writer.Write(value); }
void FieldWriter::Int(int32_t& value) { _writer.Write(value); }
void FieldWriter::Float(float& value) { _writer.Write(value); }
void FieldWriter::Bool(bool& value) { _writer.Write(value); }
void FieldWriter::Text(std::string& value) { _writer.Write(std::string_view(value)); }

void FieldReader::Short(int16_t& value) { value = _reader.ReadInt16(); }
void FieldReader::Int(int32_t& value) { value = _reader.ReadInt32(); }
void FieldReader::Float(float& value) { value = _reader.ReadSingle(); }
void FieldReader::Bool(bool& value) { value = _reader.ReadBoolean(); }
void FieldReader::Text(std::string& value) { value = _reader.ReadString(); }

// Field has no 16-bit alternative, so the value is widened.
void FieldComparer::Short(int16_t& value) { Take(int32_t{value}); }
void FieldComparer::Int(int32_t& value) { Take(value); }
void FieldComparer::Float(float& value) { Take(value); }
void FieldComparer::Bool(bool& value) { Take(value); }
void FieldComparer::Text(std::string& value) { Take(value); }
// Keeps the vector whole, so it takes one line in the text instead of three.
void FieldComparer::Vector(core::Vector3& value) { Take(value); }

void FieldComparer::Take(const Field& value) {
  // Skips the field in both passes, so the positions still match.
  if (!_isComparing) return;
  if (!_next) {
    _fields.emplace_back(value, std::nullopt);
    return;
  }
  // A different number of fields is a difference too: one list is longer, or an optional part is missing.
  const size_t i = (*_next)++;
  if (i >= _fields.size()) {
    _differ = true;
    return;
  }
  // Fields of different types never count as close.
  const auto isClose = [&]<class T>(const T& local) {
    const T* remote = std::get_if<T>(&value);
    return remote && IsClose(local, *remote);
  };
  const Field& local = _fields[i].first;
  if (_exact ? local != value : !std::visit(isClose, local)) _differ = true;
  // Stored even when close, so the text shows matching fields too.
  _fields[i].second = value;
}

std::string FieldComparer::Differences() const {
  const auto text = [](const Field& field) {
    return std::visit([](const auto& value) { return ToText(value); }, field);
  };
  std::string lines;
  for (const auto& [local, remote] : _fields) {
    if (!lines.empty()) lines += '\n';
    lines += text(local) + ":" + (remote ? text(*remote) : "");
  }
  return lines;
}

}  // namespace match
