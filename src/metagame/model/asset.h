#pragma once

namespace json {
class Value;
}

namespace metagame {

// A look that is downloaded: its name, and the bundle that holds it.
struct Asset {
  std::string Bundle, Name;

  // A bundle's name always ends with its kind, also an empty one.
  static Asset Read(const json::Value& data, std::string_view defaultName = {},
                    std::string_view defaultBundle = {});

  bool Empty() const { return Name.empty(); }
  bool operator==(const Asset&) const = default;
};

}  // namespace metagame
