/*
 * Keeps documents with their hashes in one JSON file, and beside it a note that exists while
 * documents are checked. Check writes the note, runs the check and removes the note, even after an
 * exception, so one that is found later means that the process ended in between. The note holds
 * the documents' hashes and the number of such ends in a row.
 */
#include "backend/kept_documents.h"

#include "engine/core/files.h"
#include "engine/core/guard.h"

namespace backend {

static json::Value HashesOf(const DocumentFiles& documents) {
  json::Value hashes = json::Object();
  for (const auto& [name, document] : documents) hashes.Set(name, document.hash);
  return hashes;
}

// _file is declared before _checked, so it is already set when the note's path is derived from it.
KeptDocuments::KeptDocuments(std::filesystem::path file)
    : _file(std::move(file)),
      _checked(_file.empty() ? "" : _file.parent_path() / "documents_being_checked.json") {}

std::optional<DocumentFiles> KeptDocuments::Read() const {
  const auto text = core::ReadFile(_file);
  if (!text) return std::nullopt;
  const json::Value kept = json::Parse(*text, _file.string());
  DocumentFiles documents;
  for (const auto& [name, document] : kept.Members())
    documents[name] = {document.At("content"), document.At("hash").Text()};
  return documents;
}

void KeptDocuments::Write(const DocumentFiles& documents) const {
  if (_file.empty()) return;
  json::Value kept = json::Object();
  for (const auto& [name, document] : documents)
    kept.Set(name, json::Object({{"hash", document.hash}, {"content", document.content}}));
  core::ReplaceFile(_file, json::Write(kept));
}

void KeptDocuments::Check(const DocumentFiles& documents, const std::function<void()>& check) const {
  const struct Note {
    const std::filesystem::path& file;
    ~Note() {
      std::error_code missing;
      // With an error code, remove doesn't throw from the destructor, and a missing note is no
      // problem.
      std::filesystem::remove(file, missing);
    }
  } note{_checked};
  if (!_checked.empty())
    core::Guarded("Noting which documents are checked", [&] {
      // Counts the end in advance: a first check notes 1, and if the process dies, the next check
      // of the same documents notes 2. Documents with other hashes begin at 1 again.
      const json::Value ifItEndsNow =
          json::Object({{"documents", HashesOf(documents)}, {"ends", CountEnds(documents) + 1}});
      core::ReplaceFile(_checked, json::Write(ifItEndsNow));
    });
  check();
}

// A missing or unreadable note counts as 0, and so does one about other documents.
int64_t KeptDocuments::CountEnds(const DocumentFiles& documents) const try {
  const auto text = core::ReadFile(_checked);
  const json::Value note = text ? json::Parse(*text) : json::Object();
  return note["documents"] == HashesOf(documents) ? note["ends"].Int() : 0;
} catch (const std::exception&) {
  return 0;
}

}  // namespace backend
