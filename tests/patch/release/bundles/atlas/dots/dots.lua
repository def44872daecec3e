Picture "dots" {size = {16, 16}, {circle = {8, 8, 7}, fill = "#46b6f2"}}
