#pragma once

namespace metagame {

// Between the back end's kinds of tickets (bullseye_ticket) and the names of enumerations (BullseyeTicket).
struct CaseConverter {
  static std::string ToPascalCase(std::string_view text);  // capitals in a row become one word: HtmlParser
  static std::string ToSnakeCase(std::string_view text);
};

}  // namespace metagame
