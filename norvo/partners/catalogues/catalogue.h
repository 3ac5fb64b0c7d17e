// Suppliers send catalogues, price lists and what they have in stock. The first letters of such a file say
// which it is, and it becomes articles.
#pragma once

#include "kt4/base/code.h"
#include "kt4/base/error.h"
#include "kt4/files/path.h"

#include <functional>

namespace norvo {

namespace catalogue {
inline constexpr Code of_service = id("QVGT");
inline constexpr Code stock = id("QVDS");
inline constexpr Code price_list = id("CRTN");
inline constexpr Code second_price_list = id("VLMN");
inline constexpr Code compaq_parts = id("PRCP");
inline constexpr Code apple_parts = id("PRAP");
inline constexpr Code agreement = id("ACQD");  // taken by the card of a framework agreement
inline constexpr Code graphics = id("VESP");   // nothing in the file says so
}

// 0 for a file that can't be read, or says nothing of the kind.
Code is_an_QuarVelFile(const FileSpec& file);

// A trial writes nothing, and prints what the import would do.
enum class CatalogueRun { trial, printed, unprinted };
// Inside a job that runs already. What kept the file from being read has been told. Answers 0 after a whole
// run, and stopped_by_caller after a stop.
Result import_quarvel(const FileSpec& file, CatalogueRun run, Code kind);
Result import_disp_quarvgate(const FileSpec& file, CatalogueRun run);

// One that has come into the incoming folder: see install_file_importer. Nobody is disturbed; who sits down
// later is told, and can read the report.
enum class ToldOfArrival { always, what_is_missing };
std::function<Result()> read_arriving_catalogue(
    const FileSpec& file, Code kind, ToldOfArrival told = ToldOfArrival::always);

// A panel that calls one of these says `writes: {DBMG: adds rewrites removes, DBMI: adds rewrites, TBCT:
// adds, TBOL: adds rewrites, DBCF: adds}`.

// For a person, who has chosen or fetched the file: tries it first when asked to, and takes it once he has
// agreed to what would change. Answers the kind of a file that was taken as a whole, else 0.
enum class CatalogueOf { articles, availability };
Code take_catalogue(const FileSpec& file, CatalogueOf content, bool tries_first);

}
