/*
 * Turns HTML character references into UTF-8 text and back. Decoding copies the text up to each
 * "&", tries what follows as a number or as a name from a table, and writes the "&" itself if
 * neither fits. Decoded characters aren't looked at again, so "&amp;lt;" becomes "&lt;" and not
 * "<". Encoding escapes four characters, and decoding its result gives the original text.
 */
#include "platform/pages/html_utils.h"

#include "engine/core/utf8.h"

namespace platform {

namespace {

// Names of characters and their numbers.
constexpr std::string_view kNamedCharacters = R"(
nbsp 32 quot 34 amp 38 apos 39 lt 60 gt 62 iexcl 161 cent 162 pound 163 curren 164 yen 165 brvbar 166 sect
167 uml 168 copy 169 ordf 170 laquo 171 not 172 shy 173 reg 174 macr 175 deg 176 plusmn 177 sup2 178 sup3
179 acute 180 micro 181 para 182 middot 183 cedil 184 sup1 185 ordm 186 raquo 187 frac14 188 frac12 189
frac34 190 iquest 191 Agrave 192 Aacute 193 Acirc 194 Atilde 195 Auml 196 Aring 197 AElig 198 Ccedil 199
Egrave 200 Eacute 201 Ecirc 202 Euml 203 Igrave 204 Iacute 205 Icirc 206 Iuml 207 ETH 208 Ntilde 209
Ograve 210 Oacute 211 Ocirc 212 Otilde 213 Ouml 214 times 215 Oslash 216 Ugrave 217 Uacute 218 Ucirc 219
Uuml 220 Yacute 221 THORN 222 szlig 223 agrave 224 aacute 225 acirc 226 atilde 227 auml 228 aring 229
aelig 230 ccedil 231 egrave 232 eacute 233 ecirc 234 euml 235 igrave 236 iacute 237 icirc 238 iuml 239 eth
240 ntilde 241 ograve 242 oacute 243 ocirc 244 otilde 245 ouml 246 divide 247 oslash 248 ugrave 249 uacute
250 ucirc 251 uuml 252 yacute 253 thorn 254 yuml 255 OElig 338 oelig 339 Scaron 352 scaron 353 Yuml 376
fnof 402 circ 710 tilde 732 Alpha 913 Beta 914 Gamma 915 Delta 916 Epsilon 917 Zeta 918 Eta 919 Theta 920
Iota 921 Kappa 922 Lambda 923 Mu 924 Nu 925 Xi 926 Omicron 927 Pi 928 Rho 929 Sigma 931 Tau 932 Upsilon
933 Phi 934 Chi 935 Psi 936 Omega 937 alpha 945 beta 946 gamma 947 delta 948 epsilon 949 zeta 950 eta 951
theta 952 iota 953 kappa 954 lambda 955 mu 956 nu 957 xi 958 omicron 959 pi 960 rho 961 sigmaf 962 sigma
963 tau 964 upsilon 965 phi 966 chi 967 psi 968 omega 969 thetasym 977 upsih 978 piv 982 ndash 8211 mdash
8212 lsquo 8216 rsquo 8217 sbquo 8218 ldquo 8220 rdquo 8221 bdquo 8222 dagger 8224 Dagger 8225 bull 8226
hellip 8230 permil 8240 prime 8242 Prime 8243 lsaquo 8249 rsaquo 8250 oline 8254 euro 8364 trade 8482 larr
8592 uarr 8593 rarr 8594 darr 8595 harr 8596 crarr 8629 forall 8704 part 8706 exist 8707 empty 8709 nabla
8711 isin 8712 notin 8713 ni 8715 prod 8719 sum 8721 minus 8722 lowast 8727 radic 8730 prop 8733 infin
8734 ang 8736 and 8743 or 8744 cap 8745 cup 8746 int 8747 there4 8756 sim 8764 cong 8773 asymp 8776 ne
8800 equiv 8801 le 8804 ge 8805 sub 8834 sup 8835 nsub 8836 sube 8838 supe 8839 oplus 8853 otimes 8855
perp 8869 sdot 8901 lceil 8968 rceil 8969 lfloor 8970 rfloor 8971 loz 9674 spades 9824 clubs 9827 hearts
9829 diams 9830)";

// The length of "thetasym", the longest name in the table. A longer name added there is never
// found unless this grows, too.
constexpr size_t kLongestName = 8;

char32_t CharacterNamed(std::string_view name) {  // 0 if the name is unknown
  if (name.size() > kLongestName) return 0;
  // Built on the first call and then kept. Names and numbers are read in pairs with any white
  // space between them, so the table's line breaks have no meaning.
  static const auto characters = [] {
    std::unordered_map<std::string, char32_t> map;
    std::istringstream text{std::string(kNamedCharacters)};
    std::string word;
    for (uint32_t number; text >> word >> number;) map.emplace(word, number);
    return map;
  }();
  // The exact name goes first because case can matter: "Agrave" is 192, but "agrave" is 224.
  auto found = characters.find(std::string(name));
  if (found == characters.end()) found = characters.find(core::utf8::ToLower(name));  // "&COPY;"
  return found == characters.end() ? 0 : found->second;
}

// Removes the number behind "&#" from the text and returns it. nullopt if there is none.
std::optional<char32_t> TakeNumber(std::string_view& text) {
  const bool isHex = text.starts_with('x') || text.starts_with('X');
  uint32_t code = 0;
  const auto [end, error] =
      std::from_chars(text.data() + isHex, text.data() + text.size(), code, isHex ? 16 : 10);
  // No digit follows. The text stays as it was, and DecodeHtml writes the "&" out.
  if (error == std::errc::invalid_argument) return std::nullopt;
  // If the number is too large, `end` is still behind its last digit, so no digits are left over
  // as text.
  text.remove_prefix(end - text.data());
  return error == std::errc() ? code : 0xD800;  // too large, so returns a number that is no character
}

// The numbers from 0xD800 to 0xDFFF are halves of UTF-16 pairs and can't be written as UTF-8.
bool IsCharacter(char32_t code) { return code <= 0x10FFFF && (code < 0xD800 || code > 0xDFFF); }

}  // namespace

std::string DecodeHtml(std::string_view text) {
  std::string decoded;
  while (true) {
    const size_t start = text.find('&');
    decoded += text.substr(0, start);
    if (start == text.npos) return decoded;
    text.remove_prefix(start + 1);
    if (text.starts_with('#')) {
      std::string_view rest = text.substr(1);
      if (const auto code = TakeNumber(rest)) {
        if (IsCharacter(*code)) core::utf8::Append(decoded, *code);
        // The semicolon is optional after a number: "&#65 b" becomes "A b". A name needs it.
        text = rest.substr(rest.starts_with(';'));
        continue;
      }
    } else if (const size_t end = text.find(';'); end != text.npos) {
      if (const char32_t character = CharacterNamed(text.substr(0, end))) {
        core::utf8::Append(decoded, character);
        text.remove_prefix(end + 1);
        continue;
      }
    }
    // Only the "&" is used up, so a reference further on is still found. In "a & b &lt; c" the
    // first name tried is " b &lt", which is unknown. The search goes on behind the first "&" and
    // then decodes "&lt;".
    decoded += '&';
  }
}

// Apostrophes stay as they are, so the result fits into attributes with double quotes, not single
// ones.
std::string EncodeHtml(std::string_view text) {
  std::string encoded;
  for (const char c : text) {
    if (c == '&')
      encoded += "&amp;";
    else if (c == '"')
      encoded += "&quot;";
    else if (c == '<')
      encoded += "&lt;";
    else if (c == '>')
      encoded += "&gt;";
    else
      encoded += c;
  }
  return encoded;
}

}  // namespace platform
