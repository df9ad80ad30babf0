#pragma once

#include "engine/core/error.h"

namespace ecs {

class Error : public core::Error {
 public:
  using core::Error::Error;
};

class MissingComponent : public Error {
 public:
  using Error::Error;
};

class ComponentAlreadyPresent : public Error {
 public:
  using Error::Error;
};

class EntityNotEnabled : public Error {
 public:
  using Error::Error;
};

}  // namespace ecs
