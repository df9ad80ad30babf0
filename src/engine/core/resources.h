#pragma once

namespace core {

// Resources that come with the program, by address. Texts are files in content/resources, named without their
// extension. Objects of other types are made by the code that provides them, once, when first loaded.
//
//   Resources::Provide<Curve>("Ball/Bounce", [] { return std::make_shared<Curve>(...); });
//   // Null when nobody provides it:
//   const std::shared_ptr<Curve> bounce = Resources::Load<Curve>("Ball/Bounce");
class Resources {
 public:
  static std::optional<std::string> Text(std::string_view address);

  template <class T>
  static void Provide(std::string address, std::function<std::shared_ptr<T>()> make) {
    ProvideAny(typeid(T), std::move(address), std::move(make));
  }
  template <class T>
  static std::shared_ptr<T> Load(std::string_view address) {
    return std::static_pointer_cast<T>(LoadAny(typeid(T), address));
  }

 private:
  static void ProvideAny(std::type_index type, std::string address,
                         std::function<std::shared_ptr<void>()> make);
  static std::shared_ptr<void> LoadAny(std::type_index type, std::string_view address);
};

}  // namespace core
