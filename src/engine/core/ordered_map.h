/*
 * Stores key-value pairs in a vector in order of insertion and finds them by key. Small maps are
 * searched from front to back; once a map outgrows SmallSize, a hash index from key to vector
 * position takes over. Every look-up goes through IndexOf, which reports a missing key as the
 * vector's size, and changes to the set of keys must keep the index in step with the vector.
 */
#pragma once

#include "engine/core/error.h"

namespace core {

namespace detail {
// Together with std::equal_to<> in KeyIndex, is_transparent lets a string map be searched by
// string_view without building a std::string.
struct TransparentHash {
  using is_transparent = void;
  size_t operator()(std::string_view text) const { return std::hash<std::string_view>()(text); }
};
template <class K>
using KeyHash = std::conditional_t<std::is_same_v<K, std::string>, TransparentHash, std::hash<K>>;
template <class K>
using LookupKey = std::conditional_t<std::is_same_v<K, std::string>, std::string_view, const K&>;

// The position of each key. For strings, which most maps have as keys, this is compiled once.
template <class K>
class KeyIndex {
 public:
  KeyIndex();
  KeyIndex(const KeyIndex& other);
  KeyIndex(KeyIndex&& other) noexcept;
  KeyIndex& operator=(const KeyIndex& other);
  KeyIndex& operator=(KeyIndex&& other) noexcept;
  ~KeyIndex();

  bool IsEmpty() const { return _places.empty(); }
  void Add(const K& key, size_t place);
  size_t Find(LookupKey<K> key, size_t otherwise) const;
  void Clear();

 private:
  std::unordered_map<K, size_t, KeyHash<K>, std::equal_to<>> _places;
};

template <class K>
KeyIndex<K>::KeyIndex() = default;
template <class K>
KeyIndex<K>::KeyIndex(const KeyIndex& other) = default;
template <class K>
KeyIndex<K>::KeyIndex(KeyIndex&& other) noexcept = default;
template <class K>
KeyIndex<K>& KeyIndex<K>::operator=(const KeyIndex& other) = default;
template <class K>
KeyIndex<K>& KeyIndex<K>::operator=(KeyIndex&& other) noexcept = default;
template <class K>
KeyIndex<K>::~KeyIndex() = default;
template <class K>
void KeyIndex<K>::Add(const K& key, size_t place) {
  // emplace leaves an existing entry as it is, so a place that has changed can't be corrected by
  // adding it again.
  _places.emplace(key, place);
}
template <class K>
size_t KeyIndex<K>::Find(LookupKey<K> key, size_t otherwise) const {
  const auto found = _places.find(key);
  return found == _places.end() ? otherwise : found->second;
}
template <class K>
void KeyIndex<K>::Clear() {
  _places.clear();
}
extern template class KeyIndex<std::string>;
}  // namespace detail

// A map that keeps the order in which its keys came: players see it in rewards, prices and cards.
// Look-ups are constant time; erasing is linear.
template <class K, class V>
class OrderedMap {
 public:
  using value_type = std::pair<K, V>;
  using key_type = K;
  using mapped_type = V;
  using Lookup = detail::LookupKey<K>;

  OrderedMap() = default;
  // A key listed twice keeps its first position and takes its last value.
  OrderedMap(std::initializer_list<value_type> items) {
    for (const auto& item : items) insert_or_assign(item.first, item.second);
  }

  auto begin() { return _items.begin(); }
  auto end() { return _items.end(); }
  auto begin() const { return _items.begin(); }
  auto end() const { return _items.end(); }
  size_t size() const { return _items.size(); }
  bool empty() const { return _items.empty(); }
  const value_type& AtIndex(size_t index) const { return _items.at(index); }

  // A missing key yields end(), because IndexOf then returns the size.
  auto find(Lookup key) { return _items.begin() + IndexOf(key); }
  auto find(Lookup key) const { return _items.begin() + IndexOf(key); }
  bool contains(Lookup key) const { return IndexOf(key) < _items.size(); }

  V& at(Lookup key) { return const_cast<V&>(std::as_const(*this).at(key)); }
  const V& at(Lookup key) const {
    const size_t index = IndexOf(key);
    if (index == _items.size()) throw OutOfRange("the map has no such key");
    return _items[index].second;
  }
  // A missing key is added with a value-initialized V, such as 0 for a number.
  V& operator[](const K& key) { return try_emplace(key).first->second; }

  template <class... Args>
  auto try_emplace(const K& key, Args&&... args) {
    // For a new key this is the current size, which is also the position that the new pair gets.
    const size_t index = IndexOf(key);
    // An existing pair stays untouched and the arguments aren't moved from.
    if (index < _items.size()) return std::pair(_items.begin() + index, false);
    _items.emplace_back(std::piecewise_construct, std::forward_as_tuple(key),
                        std::forward_as_tuple(std::forward<Args>(args)...));
    Index(index);
    return std::pair(_items.begin() + index, true);
  }
  void insert_or_assign(const K& key, V value) { (*this)[key] = std::move(value); }
  void Add(const K& key, V value) {
    if (!try_emplace(key, std::move(value)).second) throw DuplicateKey("the map already has this key");
  }

  bool erase(Lookup key) {
    const size_t index = IndexOf(key);
    if (index == _items.size()) return false;
    _items.erase(_items.begin() + index);
    // Every pair behind the erased one has moved forward by one, so the old places are wrong.
    // Clearing first makes Index start again from 0, or leave the index empty if at most 12 pairs
    // remain.
    _index.Clear();
    Index(_items.size());
    return true;
  }
  void clear() {
    _items.clear();
    _index.Clear();
  }

  // Order counts: the same pairs inserted in another order compare unequal.
  friend bool operator==(const OrderedMap& a, const OrderedMap& b) { return a._items == b._items; }

 private:
  // Up to this many keys, a linear search beats hashing. Most maps never have more.
  static constexpr size_t SmallSize = 12;

  // Called on changes, never while looking up: maps are shared between threads.
  void Index(size_t added) {
    if (_items.size() <= SmallSize) return;
    // The 13th key finds the index empty, so all 13 are added; the 14th adds only itself.
    for (size_t i = _index.IsEmpty() ? 0 : added; i < _items.size(); ++i) _index.Add(_items[i].first, i);
  }

  size_t IndexOf(Lookup key) const {
    // Must test the same limit as Index, since the index is empty up to that size.
    if (_items.size() <= SmallSize) {
      size_t i = 0;
      while (i < _items.size() && !(_items[i].first == key)) ++i;
      return i;
    }
    return _index.Find(key, _items.size());
  }

  std::vector<value_type> _items;
  detail::KeyIndex<K> _index;
};

}  // namespace core
