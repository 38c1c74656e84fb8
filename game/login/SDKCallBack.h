/*
 * Receives the publisher's answers through the Vexholm_SDK_CallBack interface and passes logins,
 * logouts and changes of account on to the game. Both logout answers meet in OnSdkLogoutRes, and a
 * login and a switch both keep their account through Store.
 */
#pragma once

#include "game/services/Vexholm_SDK_Entry.h"

/// What the game does with the answers of the publisher's services. Those about payment, ranks and gifts are only logged.
class SDKCallBack final : public Vexholm_SDK_CallBack {
public:
    void InitSuccess() override;
    void InitFail(Text code) override;
    void LoginSuccess(Text tokenId, Text userInfo) override;
    void LoginFail(Text code) override;
    void LogoutSuccess() override;
    void LogoutFail(Text code) override;
    // Success is not read. Unlike LoginSuccess, which logs unreadable user information and
    // returns, this throws.
    void SwitchingAccount(Text Success, Text tokenId, Text userInfo) override;
    // Does not end the program or leave the servers.
    void ExitGame() override;
    void PaymentSuccess(Text code, Text ssid, Text pbid) override;
    void PaymentFail(Text code, Text ssid, Text pbid) override;
    void OrderSuccess(Text code, Text ssid, Text pbid) override;
    void Vexholm_Spreads(int id, const std::vector<std::string>& arg) override;
    void Vexholm_ScoreSuccess() override;
    void Vexholm_ScoreFail(int code) override;
    void Vexholm_WithCampaign(Text str) override;
    void Vexholm_Withoutcampaign(int code) override;
    void Vexholm_ActivitySuccess(Text str) override;
    void Vexholm_ActivityFail(int code) override;
    void Vexholm_NoNewNotice() override;
    void Vexholm_ExistNewNotice() override;
    void Vexholm_Success(Text packageId, Text extendParams) override;
    void Vexholm_Fail(int code) override;

private:
    void OnSdkLogoutRes();
    void Store(Text tokenId, Text userId);
    // The account stored last.
    std::string userID, tokenID;
};
