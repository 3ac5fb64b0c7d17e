// Labels with an article's bar code, description and price: of many articles, of a movement's rows, of what
// an order has delivered.
#pragma once

#include "database/filed.h"
#include "norvo/prints/panel.h"
#include "norvo/warehouse/labels/label.h"
#include "panels/ETIC.h"
#include "records/DBRM.h"

namespace norvo {

class LabelOutput;

class ArticleLabelsPanel final : public Panel<ETIC::Options> {
public:
    Result run(const Options& wanted) override;

private:
    void rules() override;
};

void SLstampa_etichette(const ETIC::Options& wanted, LabelOutput& output);  // of all that are wanted

// One for each piece, of the articles that want labels.
void print_movement_labels(const WholeCard<DBMV::Stored, DBRM::Stored>& movement);

// One label, and only on a label printer. False: there is none, which is the caller's to say once, or it has
// failed, which has been told.
bool stampa_etichette_brek(
    RecordView<DBOR::Stored> order, RecordView<DBMG::Stored> article, const rules::Dec& quantity);

}
