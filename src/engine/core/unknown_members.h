#pragma once

namespace json {

// While it lives, it hears where this thread's records pass over members that none of their fields takes. The innermost
// one hears it.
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
