#pragma once

#include "engine/core/error.h"

namespace core {

// Holds services by the type of their interface, so that a layer can pass on another layer's services without
// naming them.
class Services {
 public:
  template <class T>
  void Provide(std::shared_ptr<T> service) {
    _services[typeid(T)] = std::move(service);
  }

  // Null when nobody provided it.
  template <class T>
  std::shared_ptr<T> Find() const {
    const auto found = _services.find(typeid(T));
    return found == _services.end() ? nullptr : std::static_pointer_cast<T>(found->second);
  }

  template <class T>
  std::shared_ptr<T> Get() const {
    auto service = Find<T>();
    if (!service) throw InvalidOperation(std::string("nobody provided the service ") + typeid(T).name());
    return service;
  }

 private:
  std::unordered_map<std::type_index, std::shared_ptr<void>> _services;
};

}  // namespace core
