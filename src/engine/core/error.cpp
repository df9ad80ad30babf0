#include "engine/core/error.h"

namespace core {

Error::~Error() = default;
InvalidCast::~InvalidCast() = default;
Format::~Format() = default;
Overflow::~Overflow() = default;
Argument::~Argument() = default;
OutOfRange::~OutOfRange() = default;
InvalidOperation::~InvalidOperation() = default;
DuplicateKey::~DuplicateKey() = default;

}  // namespace core
