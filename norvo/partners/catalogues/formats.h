// The files that suppliers send, each by the function that reads it. All answer why nothing of the file could
// be used; what a single line lacks is in the import's report.
#pragma once

#include "norvo/partners/catalogues/article_import.h"

namespace norvo {

Result import_quarvgate(const FileSpec& file, ArticleImport& into);       // the service's catalogue
Result import_disp_quarvgate(const FileSpec& file, ArticleImport& into);  // and what it has in stock
Result import_cortanni(const FileSpec& file, ArticleImport& into);        // a price list of fixed width
Result import_velmandi(const FileSpec& file, ArticleImport& into);  // one with tabs, and unwanted articles
Result import_parti_ricambio_compaq(const FileSpec& file, ArticleImport& into);
Result import_parti_ricambio_apple(const FileSpec& file, ArticleImport& into);
Result import_vespra_grafica(const FileSpec& file, ArticleImport& into);  // graphics supplies

}
