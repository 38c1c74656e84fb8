// The messages that the program itself shows: rows of `stringMessageData`. Scripts name their own ones, and a server's
// notice may name any row.
#pragma once

enum MessageId {
    // login
    idNoAccount = 125,
    idNoPassword = 126,
    idAsksToPlayAsGuest = 127,
    idNoAgreement = 128,
    idOtherLetters = 129,
    idMaintenance = 168,
    idNoServerList = 262,

    // connections
    idFailedAtLogin = 170,
    idSocketError = 176,
    idConnectFailed = 177,
    idNothingReceived = 180,
    idNetLost = 181,
    idNoBattleServer = 184,
    idReconnected = 229,
    idReconnectFailed = 230,

    // replays
    idNoRecord = 130,
    idRecordSaved = 131,
    idRecordNotSaved = 132,
    idAsksToSaveRecord = 133,

    // the daily sign-in
    idSignedInBefore = 185,
    idSignInNotBegun = 186,
    idSignInOver = 187,
    idSignInFailed = 188,

    // updates
    idAsksForDownload = 248,
    idCostsTraffic = 249,
    idAsksForRetry = 250,
    idUpdateFailed = 251,
    idIsLoading = 252,
    idUpdateComplete = 253,
    idDownloadGaveNothing = 254,
    idDownloadFailed = 255,
    idNoVersion = 256,
    idIncompleteVersion = 257,
    idAsksForVersionAgain = 258,
    idNeedsNewApplication = 259,
    idUpdateCaption = 260,
    idIsUpToDate = 261
};
