#pragma once

namespace foundation {

struct StringFormatter {
  // A player's name from that of their device: "Ana’s iPhone" and "iPhone de Ana" give "Ana". At most 10
  // characters.
  static std::string SanitizeDeviceName(std::string_view input);

  static std::string_view Trim(std::string_view text);  // removes spaces, but no other whitespace
  static std::string WithoutEmojis(std::string_view text);
  static std::string WithoutRichText(std::string_view text);  // without <tags>
  static std::string WithoutNewLine(std::string_view text);
};

// Collects text for a writer that declares the text's encoding, such as an XML writer. The text itself is
// UTF-8.
class StringWriterWithEncoding : public std::ostringstream {
 public:
  explicit StringWriterWithEncoding(std::string encoding = "utf-8") : _encoding(std::move(encoding)) {}
  const std::string& Encoding() const { return _encoding; }

 private:
  std::string _encoding;
};

}  // namespace foundation
