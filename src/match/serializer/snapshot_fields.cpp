#include "match/serializer/snapshot_fields.h"

#include "match/netcode/messages/network_reader.h"
#include "match/netcode/messages/network_writer.h"

namespace match {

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

void FieldComparer::Short(int16_t& value) { Take(int32_t{value}); }
void FieldComparer::Exact(float& value) { Take(value); }
void FieldComparer::Int(int32_t& value) { Take(value); }
void FieldComparer::Float(float& value) { Take(value, false); }
void FieldComparer::Bool(bool& value) { Take(value); }
void FieldComparer::Text(std::string& value) { Take(value); }

void FieldComparer::Take(const Field& value, bool exact) {
  if (!_tested) return;
  if (!_next) {
    _fields.emplace_back(value, std::nullopt);
    return;
  }
  // Another number of fields is a difference too: one list is longer, or an optional part is missing.
  const size_t i = (*_next)++;
  if (i >= _fields.size()) {
    _differ = true;
    return;
  }
  const Field& local = _fields[i].first;
  const float* number = std::get_if<float>(&local);
  if (exact || !number || !std::holds_alternative<float>(value)) {
    if (local != value) _differ = true;
  } else {
    const float difference = *number - std::get<float>(value);
    if (!(difference >= -0.001f && difference <= 0.001f)) _differ = true;  // NaN differs
  }
  _fields[i].second = value;
}

std::string FieldComparer::Differences() const {
  const auto text = [](const Field& field) {
    char number[64];
    if (const auto* i = std::get_if<int32_t>(&field)) return std::to_string(*i);
    if (const auto* b = std::get_if<bool>(&field)) return std::string(*b ? "True" : "False");
    if (const auto* s = std::get_if<std::string>(&field)) return *s;
    std::snprintf(number, sizeof number, "%.4f", std::get<float>(field));
    return std::string(number);
  };
  std::string lines;
  for (const auto& [local, remote] : _fields) {
    if (!lines.empty()) lines += '\n';
    lines += text(local) + ":" + (remote ? text(*remote) : "");
  }
  return lines;
}

}  // namespace match
