#!/usr/bin/env bash
# Draws the pictures of the race view, of the replay and of the drivers anew, for whoever wants them in another size or colour.
# They are kept with the content, so nobody needs this to build. It wants ImageMagick and the fonts DejaVu and WenQuanYi.
set -euo pipefail
content=$(cd "$(dirname "$0")/../content/bundles/ui" && pwd)
cd "$(mktemp -d)"
mkdir race record head

digits=DejaVu-Sans-Condensed-Bold-Oblique
chinese=$(fc-list : file | grep -i microhei | head -1 | cut -d: -f1)
dark='#0b1220' orange='#ff9e1c'
smooth="stroke-linecap round stroke-linejoin round"

draw() { # size-when-drawn size-when-kept file arguments...: everything is drawn large and reduced
    convert -size "$1" xc:none "${@:4}" -filter Lanczos -resize "$2" -strip -define png:exclude-chunks=date,time "PNG32:$3"
}

# --- white signs on buttons, drawn on 96 x 96 -----------------------------------------------------------------------------

flame="path 'M 52,8 C 56,26 76,36 76,58 C 76,76 64,88 48,88 C 32,88 20,76 20,60 C 20,46 30,40 34,28 C 40,34 42,40 42,46 C 50,38 54,24 52,8 Z'"
skid="path 'M 22,74 C 30,44 44,30 74,26' path 'M 42,78 C 48,58 58,48 78,44'"
sign() { # file size drawing
    draw 384x384 "$2x$2" "$1.png" -fill none -stroke white -strokewidth 9 -draw "scale 4,4 $smooth $3"
}
sign race/icon_left 96 "stroke-width 11 path 'M 58,22 L 32,48 L 58,74'"
sign race/icon_drift 96 "$skid stroke-width 7 path 'M 62,14 L 76,26 L 64,40'"
sign race/icon_nitro 96 "stroke none fill white $flame"
sign race/icon_turbo 96 "stroke-width 10 path 'M 24,48 L 48,26 L 72,48' path 'M 24,72 L 48,50 L 72,72'"
sign race/icon_camera 64 "stroke-width 8 path 'M 14,34 L 30,34 L 38,22 L 58,22 L 66,34 L 82,34 L 82,76 L 14,76 Z' circle 48,54 48,42"
sign race/icon_reset 64 "stroke-width 9 path 'M 74,34 A 31,31 0 1 0 79,54' path 'M 78,14 L 76,36 L 54,36'"
sign race/icon_settings 64 "stroke-width 8 path 'M 16,28 L 80,28 M 16,48 L 80,48 M 16,68 L 80,68'
    fill white circle 36,28 36,21 circle 60,48 60,41 circle 30,68 30,61"
sign race/icon_finish 64 "stroke-width 7 path 'M 20,12 L 20,86' stroke none fill white
    rectangle 24,14 39,29 rectangle 54,14 69,29 rectangle 39,29 54,44 rectangle 69,29 84,44 rectangle 24,44 39,59 rectangle 54,44 69,59"
sign race/icon_offline 64 "stroke-width 9 path 'M 24,24 L 72,72 M 72,24 L 24,72'"
sign race/icon_driver 64 "stroke none fill white path 'M 14,56 C 14,28 32,14 52,14 C 72,14 84,30 84,50 L 84,72 C 84,78 80,82 74,82
    L 24,82 C 18,82 14,78 14,72 Z' fill $dark path 'M 44,38 L 84,38 L 84,58 L 48,58 C 42,58 38,54 38,48 C 38,42 40,38 44,38 Z'"
sign record/play 64 "stroke-width 8 fill white path 'M 32,20 L 74,48 L 32,76 Z'"
sign record/pause 64 "stroke-width 13 path 'M 34,24 L 34,72 M 62,24 L 62,72'"
sign record/faster 64 "stroke-width 6 fill white path 'M 18,26 L 46,48 L 18,70 Z' path 'M 50,26 L 78,48 L 50,70 Z'"
sign record/slower 64 "stroke-width 6 fill white path 'M 78,26 L 50,48 L 78,70 Z' path 'M 46,26 L 18,48 L 46,70 Z'"

# --- expected operations --------------------------------------------------------------------------------------------------

operation() { # file colour drawing
    draw 384x384 72x72 "race/$1.png" -fill "$2" -stroke "$dark" -strokewidth 16 -draw "circle 192,192 192,16" \
        -fill none -stroke white -draw "translate 48,48 scale 3,3 stroke-width 11 $smooth $3"
}
operation op_left '#2f7de0' "path 'M 58,22 L 32,48 L 58,74'"
operation op_right '#2f7de0' "path 'M 38,22 L 64,48 L 38,74'"
operation op_brake '#d6462f' "$skid"
operation op_nitro '#f08a12' "stroke none fill white $flame"
dash() { draw 320x56 160x28 "race/dash_$1.png" -fill "$2" -draw "roundrectangle 2,2 318,54 26,26"; }
dash grey '#6b7688'
dash lit '#ffc531'
dash normal '#7fb6ff'

# --- curves ahead, from slight to hairpin; right-hand ones are mirrored ----------------------------------------------------

curve() { # number drawing
    draw 512x512 160x160 "race/curve_$1.png" -fill none \
        -draw "scale 4,4 $smooth stroke ${dark}cc stroke-width 30 $2 stroke $orange stroke-width 19 $2"
}
curve 1 "path 'M 76,108 C 76,70 70,54 56,30' path 'M 80,40 L 54,26 L 48,56'"
curve 2 "path 'M 84,108 C 84,70 70,52 44,38' path 'M 66,24 L 40,36 L 52,62'"
curve 3 "path 'M 90,108 L 90,66 C 90,50 80,44 66,44 L 32,44' path 'M 54,22 L 30,44 L 54,66'"
curve 4 "path 'M 94,108 L 94,52 C 94,22 52,22 50,52 L 50,84' path 'M 26,64 L 50,90 L 74,64'"
curve 5 "path 'M 84,110 L 84,18' path 'M 84,92 C 84,70 64,58 36,58' path 'M 54,36 L 32,58 L 54,80'"
curve 11 "path 'M 64,112 C 64,92 96,92 96,74 C 96,54 34,62 34,44 C 34,28 62,32 62,20' path 'M 44,32 L 62,14 L 80,32'"

# --- lettering: a bright slope of colour with a dark rim -------------------------------------------------------------------

lettering() { # file text font points skew rim weight size-when-drawn size-when-kept top-colour bottom-colour
    local file=$1 text=$2 font=$3 points=$4 skew=$5 rim=$6 weight=$7 large=$8 small=$9 top=${10} bottom=${11}
    local write=(-font "$font" -pointsize "$points" -gravity center)
    convert -size "$large" xc:black "${write[@]}" -fill white -stroke white -strokewidth "$weight" -annotate "$skew" "$text" mask.png
    convert -size "$large" "gradient:$top-$bottom" mask.png -alpha off -compose CopyOpacity -composite front.png
    draw "$large" "$small" "$file.png" "${write[@]}" -fill "$dark" -stroke "$dark" -strokewidth "$rim" -annotate "$skew" "$text" \
        front.png -compose Over -composite
}
gold=('#fff0a8' '#ff9416') silver=('#ffffff' '#9fc4f0') bronze=('#ffd9b0' '#d27b3e')
rank() { lettering "race/sp_singlerace_rank_$1" "$1" "$digits" 470 0x0+0+10 44 0 512x512 160x160 "$2" "$3"; }
rank 1 "${gold[@]}"
rank 2 '#ffffff' '#9fb4cf'
rank 3 "${bronze[@]}"
for place in 4 5 6; do rank $place '#ffffff' '#7fa3da'; done
# Words have an English twin, whose name ends in "_en".
word() { # file Chinese English top-colour bottom-colour
    lettering "race/fx_singleRace_of_$1" "$2" "$chinese" 190 0x-12+0+0 40 7 1280x320 640x160 "$4" "$5"
    lettering "race/fx_singleRace_of_$1_en" "$3" "$digits" 146 0x0+0+0 40 0 1280x320 640x160 "$4" "$5"
}
word Turbo 涡轮 TURBO "${silver[@]}"
word Nitro 氮气 NITRO "${silver[@]}"
word Nitro2 二段氮气 'DOUBLE NITRO' "${silver[@]}"
word Drift 漂移 DRIFT "${silver[@]}"
word Jump 腾空 AIR "${silver[@]}"
word NitroTurbo 氮气涡轮 'NITRO TURBO' "${gold[@]}"
word TurboNitro 涡轮氮气 'TURBO NITRO' "${gold[@]}"
word Extreme 极限喷射 'EXTREME BOOST' "${gold[@]}"
word Precise 精准漂移 'PERFECT DRIFT' "${gold[@]}"
word Power 全力漂移 'POWER DRIFT' "${gold[@]}"
word DriftNitro 漂移喷射 'DRIFT BOOST' "${gold[@]}"
word JumpNitro 落地喷射 'LANDING BOOST' "${gold[@]}"
announce() {
    lettering "race/$1" "$2" "$chinese" 300 0x-12+0+0 60 12 1600x480 800x240 "$4" "$5"
    lettering "race/$1_en" "$3" "$digits" 250 0x0+0+0 60 0 1600x480 800x240 "$4" "$5"
}
announce end_no1 第一名 '1ST PLACE' "${gold[@]}"
announce end_finish 完成比赛 FINISHED "${silver[@]}"
announce end_over 比赛结束 'RACE OVER' "${bronze[@]}"

# --- plates, bars, marks --------------------------------------------------------------------------------------------------

draw 1600x240 400x60 race/plate.png -fill white -draw "polygon 56,4 1596,4 1544,236 4,236"
draw 800x800 400x400 race/map_frame.png -fill none -stroke white -strokewidth 10 -draw "circle 400,400 400,12"
draw 1024x64 512x32 race/nitro_back.png -fill white -draw "polygon 14,2 1022,2 1010,62 2,62"
cells=$(for i in $(seq 0 23); do x=$((14 + i * 41)); echo "polygon $((x + 8)),4 $((x + 41)),4 $((x + 33)),60 $x,60"; done)
draw 1024x64 512x32 race/nitro_bar.png -fill white -draw "$cells"
draw 64x16 64x16 race/white_bar.png -fill white -draw "rectangle 0,0 64,16"
draw 320x352 80x88 race/behind.png -fill "${dark}c0" -stroke white -strokewidth 14 \
    -draw "stroke-linejoin round path 'M 30,16 L 290,16 L 290,236 L 214,236 L 160,330 L 106,236 L 30,236 Z'"
wrong_way() { # file text font points
    draw 1440x400 360x100 "race/$1.png" -fill '#d8262cee' -stroke white -strokewidth 12 -draw "polygon 90,20 1420,20 1350,380 20,380" \
        -font "$3" -pointsize "$4" -gravity center -stroke none -fill white -annotate +110+0 "$2" \
        -gravity northwest -fill none -stroke white -strokewidth 34 \
        -draw "$smooth path 'M 210,300 L 210,180 C 210,90 340,90 340,180 L 340,270' path 'M 280,222 L 340,290 L 400,222'"
}
wrong_way wrong_way 方向错误 "$chinese" 210
wrong_way wrong_way_en 'WRONG WAY' "$digits" 116
star() {
    draw 512x512 96x96 "race/$1.png" -stroke "$dark" -strokewidth 28 -fill "$2" -draw "stroke-linejoin round path 'M 256,36 L 322,186
        L 484,200 L 360,306 L 400,466 L 256,380 L 112,466 L 152,306 L 28,200 L 190,186 Z'"
}
star star_on '#ffc531'
star star_off '#3a4866'
signal() { # name colour bars
    local bars=""
    for i in 0 1 2 3; do
        bars="$bars fill $([ "$i" -lt "$3" ] && echo "$2" || echo '#ffffff40')
            roundrectangle $((12 + i * 60)),$((180 - i * 46)) $((52 + i * 60)),240 8,8"
    done
    draw 256x256 48x48 "race/signal_$1.png" -draw "$bars"
}
signal none '#ffffff40' 0
signal good '#00ed48' 4
signal normal '#ffc600' 3
signal bad '#ea0606' 1
draw 256x256 48x48 race/sp_result_21.png -fill none -stroke '#58c8ff' -strokewidth 26 \
    -draw "circle 106,150 106,80 stroke-linecap round path 'M 158,100 L 222,36 M 170,34 L 224,34 L 224,88'"
draw 256x256 48x48 race/sp_result_22.png -fill none -stroke '#ff8fb8' -strokewidth 26 \
    -draw "circle 128,92 128,26 stroke-linecap round path 'M 128,160 L 128,238 M 90,202 L 166,202'"

# --- drivers --------------------------------------------------------------------------------------------------------------

number=1
for color in '#ffa51f' '#e5483c' '#2f7de0' '#35b06a' '#9a5be0' '#f0d13a'; do
    draw 384x384 96x96 head/head_$number.png -draw "scale 4,4
        fill $color path 'M 14,58 C 14,28 32,14 52,14 C 72,14 84,30 84,50 L 84,72 C 84,78 80,82 74,82 L 24,82 C 18,82 14,78 14,72 Z'
        fill #ffffff55 path 'M 46,15 L 56,14 L 56,34 L 42,36 Z'
        fill $dark path 'M 42,38 L 84,38 L 84,60 L 48,60 C 40,60 36,54 36,48 C 36,42 38,38 42,38 Z'
        fill #8fd0ff88 path 'M 50,42 L 78,42 L 74,48 L 52,48 Z'"
    number=$((number + 1))
done

cp race/*.png "$content/singlerace/"
cp record/*.png "$content/record/"
cp head/*.png "$content/headicon/"
