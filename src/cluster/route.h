#pragma once

#include "engine/core/error.h"

namespace cluster {

// The name of a remote method: "metagame.metagameRemote.get" is the method get of the metagameRemote that
// servers of the type metagame offer. Without a type: "gameRemote.createMatch".
struct Route {
  std::string svType, service, method;

  Route(std::string svType, std::string service, std::string method)
      : svType(std::move(svType)), service(std::move(service)), method(std::move(method)) {}
  Route(std::string service, std::string method) : Route("", std::move(service), std::move(method)) {}

  std::string ToString() const;
  static Route FromString(std::string_view text);  // throws a TarrowException if it can't be read

  friend bool operator==(const Route&, const Route&) = default;
};

}  // namespace cluster
