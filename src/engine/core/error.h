#pragma once

namespace core {

// Every error the game raises on purpose. The message says in a sentence what was wrong.
class Error : public std::runtime_error {
 public:
  using std::runtime_error::runtime_error;
  ~Error() override;
};

#define CORE_ERROR(Name)      \
  class Name : public Error { \
   public:                    \
    using Error::Error;       \
    ~Name() override;         \
  }

CORE_ERROR(InvalidCast);
CORE_ERROR(Format);
CORE_ERROR(Overflow);
CORE_ERROR(Argument);
CORE_ERROR(OutOfRange);
CORE_ERROR(InvalidOperation);
CORE_ERROR(DuplicateKey);

#undef CORE_ERROR

}  // namespace core
