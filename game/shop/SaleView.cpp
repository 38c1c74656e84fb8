/*
 * Shows the text of a sale entry in a label of the scene, for entries of the one type that Parse
 * knows; others are ignored.
 */
#include "game/shop/SaleView.h"

#include "engine/classes/Describe.h"
#include "engine/scene/SceneObject.h"
#include "game/tables/ExcelData.h"
#include "game/tables/TableRows.h"
#include "game/ui/UIManager.h"

void SaleView::Describe(ClassDescription<SaleView>& about) {
    about.Field("m_statement", &SaleView::m_statement);
    about.ForScripts();
    about.Operation("Parse", &SaleView::Parse);
}

void SaleView::Parse(const saleData& data) {
    constexpr int statement = 1;
    if (data.m_type == statement) Statement(data);
}

void SaleView::Statement(const saleData& data) {
    const stringUIData* text = ExcelData::Instance()->stringUIDataDic.Find(data.m_content);
    // Without a row for the text or a label object, nothing is changed.
    if (text && m_statement) UIManager::SetChildUIText(m_statement.Get(), "content", text->m_CN);
}
