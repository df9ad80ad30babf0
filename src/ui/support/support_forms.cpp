/*
 * Reads the ticket forms from a JSON file in the content folder and turns them into the list that
 * the player chooses from. The file describes each field once under a key, and forms name the
 * keys; loading resolves these into full copies, in the order of the file, without hidden forms.
 */
#include "ui/support/support_forms.h"

#include "engine/core/fields.h"
#include "engine/core/folders.h"

namespace support {
namespace {

struct FormEntry {
  int64_t id = 0;
  std::string label, message, url;
  bool hidden = false;
  std::vector<std::string> fields;  // keys of Catalogue::fields, as forms share some
};
struct Catalogue {
  std::map<std::string, SupportField> fields;
  std::vector<FormEntry> forms;
};

}  // namespace
}  // namespace support

// Ties the JSON names to the members that json::Read fills.
FIELDS(support::SupportField, {"id", &R::Id}, {"type", &R::Type}, {"label", &R::Label},
       {"description", &R::Description}, {"required", &R::Required}, {"options", &R::Options})
FIELDS(support::FormEntry, {"id", &R::id}, {"label", &R::label}, {"message", &R::message}, {"url", &R::url},
       {"hidden", &R::hidden}, {"fields", &R::fields})
FIELDS(support::Catalogue, {"fields", &R::fields}, {"forms", &R::forms})

namespace support {

std::vector<SupportForm> LoadSupportForms() {
  const auto file = core::Folders::Content() / "support_forms.json";
  const auto catalogue = json::Read<Catalogue>(json::ParseFile(file), json::Strict, file.string());
  std::vector<SupportForm> forms;
  for (const FormEntry& entry : catalogue.forms) {
    if (entry.hidden) continue;
    SupportForm& form = forms.emplace_back(SupportForm{entry.id, entry.label, entry.message, entry.url, {}});
    // Throws std::out_of_range if a form names a key that the catalogue lacks.
    for (const std::string& field : entry.fields) form.Fields.push_back(catalogue.fields.at(field));
  }
  return forms;
}

std::optional<std::string> SupportField::DefaultValue() const {
  switch (Type) {
    case FieldType::Dropdown: return std::nullopt;
    case FieldType::Numeric:
    case FieldType::Decimal: return "0";
    case FieldType::Checkbox: return "false";
    // Text and Multiline begin with an empty text, which still counts as a value, unlike a
    // dropdown's none.
    default: return "";
  }
}

}  // namespace support
