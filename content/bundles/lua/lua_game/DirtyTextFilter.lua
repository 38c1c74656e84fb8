-- Words that names and chat must not hold; the game puts asterisks in their place.
DirtyTextFilters = {
    "傻逼", "操你妈", "他妈的", "王八蛋", "狗杂种", "婊子", "去死",
    "fuck", "shit", "bitch", "asshole", "cunt",
    "代练", "外挂", "客服", "管理员",
}
