#pragma once

#include "game/core/Game.h"
#include "game/tables/TableNames.h"

/// Shows an entry of the sale table: so far a line of news.
class SaleView final : public Component {
public:
    static void Describe(ClassDescription<SaleView>& about);
    void Parse(const saleData& data);

    Ref<SceneObject> m_statement;  ///< has the text "content"

private:
    void Statement(const saleData& data);
};
