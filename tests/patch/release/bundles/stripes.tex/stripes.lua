Picture "stripes" {size = {64, 64}, back = "#ffc93c", {poly = {0, 0, 24, 0, 64, 40, 64, 64}, fill = "#f2545b"}}
