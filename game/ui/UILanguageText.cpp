#include "game/ui/UILanguageText.h"

#include "engine/classes/Describe.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Text.h"
#include "game/tables/ExcelData.h"
#include "game/tables/Multilanguage.h"
#include "game/tables/TableRows.h"

void UILanguageText::Describe(ClassDescription<UILanguageText>& about) {
    about.ForScripts();
    about.Field("Text", &UILanguageText::Text);
    about.Operation("SetLanguageText", &UILanguageText::SetLanguageText);
    about.Operation("ChangeLanguageText", &UILanguageText::ChangeLanguageText);
}

void UILanguageText::ChangeLanguageText(const std::string& text) {
    Ref<engine::Text> label = Owner().GetComponent<engine::Text>();
    if (!label) return;
    for (auto& [id, row] : ExcelData::Instance()->stringUIDataDic)
        if (row.m_stringTag == text)
            return label->SetText(Multilanguage::GetLanguageString(Multilanguage::StringDataType::eStringUI, id));
    label->SetText(text);
}
