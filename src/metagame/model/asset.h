#pragma once

namespace json {
class Value;
}

namespace metagame {

// A downloadable asset: its name, and the bundle that holds it.
struct Asset {
  std::string Bundle, Name;

  // Always adds the file extension to the bundle's name if it is missing, even to an empty name.
  static Asset Read(const json::Value& data, std::string_view defaultName = {},
                    std::string_view defaultBundle = {});

  bool Empty() const { return Name.empty(); }
  bool operator==(const Asset&) const = default;
};

}  // namespace metagame
