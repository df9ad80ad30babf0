#pragma once

namespace json {

// Collects the JSON members that are ignored because a record has no field for them. It does so for
// everything that this thread reads while the object exists. If there are several such objects, only the
// newest collects.
class UnknownMembers {
 public:
  UnknownMembers();
  ~UnknownMembers();
  UnknownMembers(const UnknownMembers&) = delete;
  UnknownMembers& operator=(const UnknownMembers&) = delete;

  std::vector<std::string> places;  // "tours/capLevl"

 private:
  UnknownMembers* const _outer;
};

}  // namespace json
