// Lots and serial numbers in text files for other programs: a line for each, fields at their stored width
// with tabs between them. Each reaches the disk whole, and the person hears where it is or why it isn't.
#pragma once

#include "database/filed.h"
#include "norvo/prints/panel.h"
#include "panels/KBMA.h"
#include "records/DBLO.h"
#include "records/DBML.h"
#include "records/DBRT.h"

namespace norvo {

using LotMovement = WholeCard<DBML::Stored, DBRT::Stored>;

// Into the program's folder.
void esporta_lotti_from_formml(const LotMovement& movement);
void esporta_kpz_lotti_from_formml(const LotMovement& movement);  // as a bank's supply contract wants it

// Who has had each lot, and where it went. It is written beside the company's archive.
class LotsFile {
public:
    LotsFile();
    Result add(RecordView<DBLO::Stored> lot);
    void write() const;

private:
    std::string content;
};

// The serial numbers of one article that one customer has had.
class SerialExtractionPanel final : public Panel<KBMA::Options> {
public:
    Result run(const Options& wanted) override;

private:
    void start() override;
};

}
