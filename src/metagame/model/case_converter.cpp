#include "metagame/model/case_converter.h"

#include "engine/core/fields.h"

namespace metagame {
namespace {

bool IsUpper(char c) { return c >= 'A' && c <= 'Z'; }
bool IsLower(char c) { return c >= 'a' && c <= 'z'; }
bool IsDigit(char c) { return c >= '0' && c <= '9'; }
bool IsBlank(char c) { return c == ' ' || (c >= '\t' && c <= '\r'); }

void MakeUpper(char& c) {
  if (IsLower(c)) c -= 'a' - 'A';
}
void MakeLower(char* begin, const char* end) {
  for (; begin != end; ++begin)
    if (IsUpper(*begin)) *begin += 'a' - 'A';
}

// One word, such as "HTMLParser" or "vip2x".
std::string Capitalize(std::string word) {
  char* const begin = word.data();
  char* const end = begin + word.size();
  MakeUpper(*begin);

  // If the word ends with capitals and digits, only the first capital of them stays.
  char* tail = end;
  while (tail != begin && (IsUpper(tail[-1]) || IsDigit(tail[-1]))) --tail;
  tail = std::find_if(tail, end, IsUpper);
  if (tail != end) MakeLower(tail + 1, end);

  for (char* c = begin + 1; c < end; ++c)
    if (IsDigit(c[-1])) MakeUpper(*c);

  // In each run of capitals before another word or a number, only the first one stays. The string's
  // terminating zero ends these loops.
  for (char* c = begin; c < end;) {
    char* const run = c;
    while (IsUpper(*c)) ++c;
    if (c == run) {
      ++c;
      continue;
    }
    char* const wordEnd = IsDigit(*c) ? c : IsLower(*c) ? c - 1 : run;
    if (wordEnd > run + 1) MakeLower(run + 1, wordEnd);
  }
  return word;
}

}  // namespace

std::string CaseConverter::ToPascalCase(std::string_view text) {
  std::string result, word;
  const auto finish = [&] {
    if (!word.empty()) result += Capitalize(std::exchange(word, {}));
  };
  for (const char c : text)
    if (c == '_' || IsBlank(c))
      finish();
    else if (IsUpper(c) || IsLower(c) || IsDigit(c))
      word += c;
  finish();
  return result;
}

std::string CaseConverter::ToSnakeCase(std::string_view text) {
  return json::Rename(text, json::Naming::Snake);
}

}  // namespace metagame
