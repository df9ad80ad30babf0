#pragma once

#include "engine/core/error.h"
#include "engine/core/rect.h"

namespace match {

class INetworkReader;
class INetworkWriter;
struct WorldConstants;

// Visits the fields of a component in the order in which they travel. Subclasses write, read or compare them,
// so each component lists its fields only once.
class SnapshotFields {
 public:
  virtual ~SnapshotFields() = default;

  template <class... T>
  void operator()(T&... fields) {
    (Visit(fields), ...);
  }
  // For fields that travel, but whose differences don't matter.
  template <class... T>
  void Uncompared(T&... fields) {
    WithoutComparing([&] { (Visit(fields), ...); });
  }
  // Any difference counts, not only one above the tolerance.
  template <class... T>
  void Exact(T&... fields) {
    _exact = true;
    (Visit(fields), ...);
    _exact = false;
  }
  template <class F>
  void WithoutComparing(F&& visit) {
    _isComparing = false;
    visit();
    _isComparing = true;
  }

  virtual void Short(int16_t& value) = 0;
  virtual bool IsReading() const { return false; }
  // The match's constants. Readers need them for flights, because some constants never travel.
  virtual const WorldConstants& World() const {
    throw core::InvalidOperation("only readers know the match's world");
  }

  // Visits the count, then the items. Reading too large a count is safe: it fails where the data ends.
  template <class List, class F>
  void Items(List& list, F&& visit) {
    int32_t count = static_cast<int32_t>(list.size());
    Int(count);
    if (IsReading()) {
      list.clear();
      for (int32_t i = 0; i < count; ++i) visit(list.emplace_back());
    } else {
      for (auto& item : list) visit(item);
    }
  }

 protected:
  virtual void Int(int32_t& value) = 0;
  virtual void Float(float& value) = 0;
  virtual void Bool(bool& value) = 0;
  virtual void Text(std::string& value) = 0;
  virtual void Vector(core::Vector3& v) { (*this)(v.x, v.y, v.z); }

  bool _isComparing = true;
  bool _exact = false;

 private:
  void Visit(int32_t& value) { Int(value); }
  void Visit(float& value) { Float(value); }
  void Visit(bool& value) { Bool(value); }
  void Visit(std::string& value) { Text(value); }
  void Visit(core::Vector2& v) { (*this)(v.x, v.y); }
  void Visit(core::Vector3& value) { Vector(value); }
  void Visit(core::Rect& r) { (*this)(r.x, r.y, r.width, r.height); }
  template <class E>
  requires std::is_enum_v<E>
  void Visit(E& value) {
    int32_t number = static_cast<int32_t>(value);
    Int(number);
    value = static_cast<E>(number);
  }
};

class FieldWriter final : public SnapshotFields {
 public:
  explicit FieldWriter(INetworkWriter& writer) : _writer(writer) {}
  void Short(int16_t& value) override;

 protected:
  void Int(int32_t& value) override;
  void Float(float& value) override;
  void Bool(bool& value) override;
  void Text(std::string& value) override;

 private:
  INetworkWriter& _writer;
};

class FieldReader final : public SnapshotFields {
 public:
  FieldReader(INetworkReader& reader, const WorldConstants& world) : _reader(reader), _world(world) {}
  void Short(int16_t& value) override;
  bool IsReading() const override { return true; }
  const WorldConstants& World() const override { return _world; }

 protected:
  void Int(int32_t& value) override;
  void Float(float& value) override;
  void Bool(bool& value) override;
  void Text(std::string& value) override;

 private:
  INetworkReader& _reader;
  const WorldConstants& _world;
};

// Compares two components: pass it the local one's fields, call Turn, then pass the remote one's.
class FieldComparer final : public SnapshotFields {
 public:
  void Short(int16_t& value) override;

  void Turn() { _next = 0; }
  bool Differ() const { return _differ; }
  std::string Differences() const;  // "local:remote", one line per field

 protected:
  void Int(int32_t& value) override;
  void Float(float& value) override;
  void Bool(bool& value) override;
  void Text(std::string& value) override;
  void Vector(core::Vector3& value) override;

 private:
  using Field = std::variant<int32_t, float, bool, std::string, core::Vector3>;
  void Take(const Field& value);

  std::vector<std::pair<Field, std::optional<Field>>> _fields;
  std::optional<size_t> _next;  // nullopt while the local component is visited
  bool _differ = false;
};

}  // namespace match
