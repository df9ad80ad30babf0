#pragma once

namespace metagame {

// Converts between the back end's ticket kinds (bullseye_ticket) and names of enumerators (BullseyeTicket).
struct CaseConverter {
  static std::string ToPascalCase(std::string_view text);  // HTMLParser becomes HtmlParser
  static std::string ToSnakeCase(std::string_view text);
};

}  // namespace metagame
