#pragma once

namespace json {

// While it exists, it collects the members that records ignore when read on this thread, because they have no
// field for them. If there are several, only the innermost collects.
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
