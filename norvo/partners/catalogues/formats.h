// The files that suppliers send, each by the function that opens it. Whoever called it then takes the lines,
// as many at a time as he likes; what a single line lacks is in the import's report.
#pragma once

#include "norvo/partners/catalogues/article_import.h"

#include <memory>

namespace norvo {

class CatalogueLines {
public:
    virtual ~CatalogueLines() = default;
    virtual bool take_next() = 0;       // false behind the last one
    virtual Result result() const = 0;  // why the others couldn't be read
    virtual std::int64_t done() = 0;    // of `total`
    virtual std::int64_t total() = 0;
};

// Without lines: why nothing of the file can be used.
struct OpenCatalogue {
    OpenCatalogue(Result failure)
        : failure(failure)
    {
    }
    OpenCatalogue(std::unique_ptr<CatalogueLines> lines)
        : lines(std::move(lines))
    {
    }

    Result failure;
    std::unique_ptr<CatalogueLines> lines;
};

OpenCatalogue import_quarvgate(const FileSpec& file, ArticleImport& into);       // the service's catalogue
OpenCatalogue import_disp_quarvgate(const FileSpec& file, ArticleImport& into);  // and what it has in stock
OpenCatalogue import_cortanni(const FileSpec& file, ArticleImport& into);  // a price list of fixed width
OpenCatalogue import_velmandi(const FileSpec& file, ArticleImport& into);  // with tabs and unwanted articles
OpenCatalogue import_parti_ricambio_compaq(const FileSpec& file, ArticleImport& into);  // spare parts
OpenCatalogue import_parti_ricambio_apple(const FileSpec& file, ArticleImport& into);   // the same
OpenCatalogue import_vespra_grafica(const FileSpec& file, ArticleImport& into);         // graphics supplies

}
